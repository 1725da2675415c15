// The words that the battle's rules share. Their numbers are those of the master data.
#pragma once

#include <algorithm>
#include <vector>

namespace battle {

class BattleCharacterStatus;
using FighterList = std::vector<BattleCharacterStatus*>;

enum class WeaponType { None, ZAN, DA, SHI, DAN, KOU, SO };
enum class TovType { None, Fighter, MultiRoller, Support, HighSpeed, Special };

enum class AbilityMode { Attack, Recovery, Buffer, StatusAilment };

// What a buff changes.
enum class BufferType {
    None,
    Attack,
    Defense,
    Mobility,
    ShieldMax,
    Critical,
    HitRatio,
    BreakRatio,
    Hate,
    AbilityGauge,
    BreakGauge,
    HeatGauge
};

enum class StatusAilmentType {
    None,
    ShieldControl,  // poison or regeneration
    Stun,
    Drain,
    Confusion,
    Provoke,
    PerfectEvasion,
    Timeline,
    AbilityGauge,
    BreakGauge,
    HeatGauge
};

// The end of whose action counts a buff or an ailment down.
enum class StatusAilmentTriggerType { TurnEnd, EnemyTurnEnd, MyTurnEnd };

// Shields, stats and hits are whole numbers. Odd data may ask for any size; they stop where the sum of four
// of them still fits.
inline constexpr int AmountMax = 500'000'000;

inline int Limit(float amount) {  // towards zero
    if (!(amount > -AmountMax)) return -AmountMax;
    return amount < AmountMax ? static_cast<int>(amount) : AmountMax;
}
inline int Limit(int amount) { return std::clamp(amount, -AmountMax, AmountMax); }
inline int RoundUp(float amount) {
    const int whole = Limit(amount);
    return whole + (static_cast<float>(whole) < amount && whole < AmountMax);
}

}  // namespace battle
