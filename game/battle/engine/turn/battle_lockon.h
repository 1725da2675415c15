// Who has whom in sight: the enemy that the player has chosen, and the team member that each enemy has
// chosen.
#pragma once

#include <vector>

#include "engine/scene/event.h"
#include "game/battle/engine/battle_types.h"
#include "game/battle/engine/fighter/weak_attribute.h"

namespace battle {

class BattleInformation;

class BattleLockon {
  public:
    // Another enemy, with these weaknesses, has become the player's target: chosen, or in place of one that left.
    Event<const WeakAttribute&> OnChangeTargetHandler;

    explicit BattleLockon(const BattleInformation& battle) : battle_(battle) {
        m_EnemyLockonTarget.reserve(8);
    }

    // When the chosen enemy is no longer on the field, the first that is takes its place.
    BattleCharacterStatus* LockonTarget();
    void SetLockonTarget(BattleCharacterStatus* enemy);
    int LockonTargetIndex();  // its slot on the field, -1: none
    void SetLockonTargetIndex(int slot);

    void LockonEnemy(BattleCharacterStatus* enemy, BattleCharacterStatus* target);
    BattleCharacterStatus* GetLockonEnemy(const BattleCharacterStatus* enemy) const;
    FighterList GetLockonTargetEnemies(const BattleCharacterStatus* target) const;

    void Update();  // forgets the choices of and for those who fell or left the field
    void ClearLockonTarget();

  private:
    struct EnemyLockon {
        BattleCharacterStatus* From;
        BattleCharacterStatus* Target;
    };

    void ChangeTarget(BattleCharacterStatus* enemy);

    const BattleInformation& battle_;
    BattleCharacterStatus* m_LockonTarget = nullptr;
    std::vector<EnemyLockon> m_EnemyLockonTarget;
};

}  // namespace battle
