// What the parts of the battle's controller are given: the battle, the action that is played, and the display.
#pragma once

#include "game/battle/engine/attack/battle_action.h"
#include "game/battle/hud/battle_scene_control_inspector.h"

namespace battle {

struct BattleFacts {
    Component* owner;  // the controller: callbacks end with it
    BattleAction& action;
    BattleInformation& battle;
    BattleAttackStatus& attack;
    const FighterList& targets;
    BattleSceneControlInspector& hud;
};

// The animations of a fighter that the controller asks for.
struct Anime {
    static constexpr int Standing = 0, Retreat = 2, Return = 90, Entry = 91, LostTurn = 92, Cheer = 93,
                         Joining = 94, BrokenEvasion = 95, Reviving = 96;

    // How it falls: each part of a boss has its own way.
    static int RetreatOf(const BattleCharacterStatus& fighter) {
        return fighter.IsParts() ? fighter.m_SubCharacterID + 3 : Retreat;
    }
};

constexpr int LoweredBoss = 2000;  // for this one the background sinks, and it with it

// How the scenes name a slot: below 0 among the enemies.
inline int NodeOf(const BattleCharacterStatus& fighter) {
    return fighter.IsEnemy() ? -fighter.m_CharacterIndex : fighter.m_CharacterIndex;
}

}  // namespace battle
