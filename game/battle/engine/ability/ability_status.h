// What a card adds to a fighter beyond its weapons: an active ability, extra effects of normal attacks, or a
// passive ability. Each is a list of effects.
#pragma once

#include <vector>

#include "game/battle/engine/attack/battle_attack_info.h"

namespace battle {

// When a passive effect switches itself on.
struct AbilityWakeUpInfo {
    enum class WakeUpType {
        AllWays,
        AbilityButton,
        GaugeMax,
        BattleStart,
        ShieldGaugeRatio,
        Turn,
        Chara,
        DamageAfter,
        DamageFrom,
        Destroy,
        Down,
        HeatGauge
    };
    static constexpr int Above = 1, Below = 2;

    WakeUpType m_WakeUpType = WakeUpType::AllWays;
    int m_CountMax = 1;  // how often it can be on at once
    int m_UseCount = 0;  // how often it is on
    float m_WakeUpRatio = 0;
    int m_WakeUpPattern = 0;  // Above or Below that ratio
};

// One effect.
struct AbilityParam {
    AbilityMode m_ActionMode = AbilityMode::Attack;
    int m_EffectTiming = 0;
    AbilityWakeUpInfo m_AbilityWakeUpInfo;
    BattleAttackInfo m_AttackInfo;               // Attack, Recovery
    BufferType m_BufferType = BufferType::None;  // Attack: the stat that it hits with
    Condition m_Condition;                       // Buffer, StatusAilment: what each target gets a copy of

    // Attack: the attacker's stat that it hits with. Recovery: minus a share of the attacker's full shield.
    int AttackValueOf(const BattleCharacterStatus& attacker) const;
};

struct AbilityStatus {
    int m_AbilityId = 0;
    int m_AnimationId = 0;
    std::vector<AbilityParam> m_Params;
};

}  // namespace battle
