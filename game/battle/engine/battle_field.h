// A battlefield with fighters made by hand, for tests of single rules.
#pragma once

#include "engine/base/quiet_log.h"
#include "game/battle/engine/battle_information.h"

namespace battle {

inline std::vector<std::unique_ptr<BattleCharacterStatus>> MakeFighters(std::initializer_list<int> ids) {
    std::vector<std::unique_ptr<BattleCharacterStatus>> fighters;
    for (const int id : ids) {
        fighters.push_back(std::make_unique<BattleCharacterStatus>());
        fighters.back()->m_CharacterID = id;
    }
    return fighters;
}

struct BattleField {
    QuietLog quiet;
    BattleWaveStatus team, enemies;
    BattleInformation battle;

    BattleField(std::initializer_list<int> teamIds, std::initializer_list<int> enemyIds,
                std::vector<int> draws = {0})
        : team(MakeFighters(teamIds)),
          enemies(MakeFighters(enemyIds)),
          battle(team, {&enemies}, BattleRandom(std::move(draws))) {
        battle.AddWave();
    }

    BattleCharacterStatus& Member(int place) { return *team.m_Characters[static_cast<size_t>(place)]; }
    BattleCharacterStatus& Enemy(int place) { return *enemies.m_Characters[static_cast<size_t>(place)]; }
};

inline Condition MakeBuff(BufferType type, int value, int pattern = 1, int turns = 2) {
    Condition buff;
    buff.BuffType = type;
    buff.Value = value;
    buff.Pattern = pattern;
    buff.m_Turn = turns;
    buff.m_WakeUpType = 1;
    return buff;
}

}  // namespace battle
