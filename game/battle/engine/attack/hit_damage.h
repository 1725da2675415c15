// What one hit does.
#pragma once

#include "game/battle/engine/attack/battle_attack_status.h"
#include "game/battle/engine/battle_random.h"

namespace battle {

// `combo`: how many abilities in a row this one makes, up to 3.
BattleAttackStatus::Damage CalcDamageOneShot(const BattleCharacterStatus& attacker,
                                             BattleCharacterStatus& target, const BattleAttackInfo& info,
                                             int combo, BattleRandom& random);

}  // namespace battle
