// The words that the battle's rules share. Their numbers are those of the master data.
#pragma once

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

}  // namespace battle
