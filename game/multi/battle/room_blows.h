// What the other members have done to the enemies of a wave, and this battle does not show yet.
//
// Between members an enemy goes by its `target`: its place in its wave's roster, from 1. That is its slot on the field,
// but for those who come as reserves: they must not inherit the damage of whom they replace.
#pragma once

#include <map>

#include "game/battle/engine/turn/battle_wave_status.h"

namespace battle {

inline int TargetOf(const BattleWaveStatus& wave, const BattleCharacterStatus& enemy) {
    return wave.GetCharacterIndex(&enemy) + 1;
}
inline BattleCharacterStatus* EnemyAt(const BattleWaveStatus& wave, int target) {
    return target >= 1 ? wave.At(target - 1) : nullptr;
}

// The lowest total that a member can have for an enemy of this wave. It is below 0 only where enemies heal: in his
// battle they may have regained what the others had dealt.
int LeastTotal(const BattleWaveStatus& wave);

struct RoomBlow {
    BattleCharacterStatus* enemy = nullptr;
    int value = 0;  // below 0: it was healed
};

// For those who stand, on the field or behind it, from the room's totals by target.
std::vector<RoomBlow> MissingBlows(const BattleWaveStatus& wave, const std::map<int, int>& totals);

}  // namespace battle
