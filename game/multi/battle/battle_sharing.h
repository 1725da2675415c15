// Decides what of the own battle the other members are told: the damage to the enemies and their lowered stats, the
// team's shield, and in each turn one heal and one member's buffs of those that reach the whole team.
#pragma once

#include "game/battle/engine/attack/battle_attack_status.h"
#include "game/battle/engine/battle_information.h"
#include "game/rooms/player/player_state.h"

namespace battle {

// The effect of a buff's or debuff's entry. None unless an ability gives it just so, and a member would tell of it.
const MstAbilityEffect* SharedEffect(const BattleLogEntry& entry);

class BattleSharing {
  public:
    explicit BattleSharing(const BattleInformation& battle) : battle_(battle) {}

    // Once the hit of `action` has been applied.
    void OnDamage(PlayerState& own, const BattleAttackStatus::Damage& hit, const BattleAttackStatus& action);
    void OnPoisonDamage(PlayerState& own, const BattleCharacterStatus& enemy, int damage) const;
    void OnAddStatusCondition(PlayerState& own, const BattleCharacterStatus& member,
                              const Condition& condition);
    void OnAddEnemyStatusCondition(PlayerState& own, const BattleCharacterStatus& enemy,
                                   const Condition& condition) const;

  private:
    void ShareHeal(PlayerState& own, const BattleAttackStatus& action);
    float TeamShieldRatio() const;

    const BattleInformation& battle_;
    int _lastHealTurn = 0, _lastStatusTurn = 0;
    // Whose buffs stand for the team's in that turn.
    const BattleCharacterStatus* _lastStatusTarget = nullptr;
};

}  // namespace battle
