// What the figures of a battle scene ask the battle while their animations play. An index names a fighter by
// its place in the scene: 1, 2 ... for the team, -1, -2 ... for the enemies.
#pragma once

#include "game/battle/engine/attack/battle_attack_status.h"

namespace battle {

class ICharacter {
  public:
    virtual ~ICharacter() = default;
    virtual bool IsCharacterLive(int index) = 0;
    virtual bool IsCharacterDead(int index) = 0;
    // Takes the hit that shows now; 0 stands for the first fighter of the side that is hit. False when there
    // is none.
    virtual bool IsDamageEnable(int index, BattleAttackStatus::Damage& hit) = 0;
};

}  // namespace battle
