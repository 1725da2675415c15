// Which unit type has the advantage over which.
#pragma once

#include "game/battle/engine/battle_types.h"

namespace battle {

struct TovCardType {
    // 1: the attacker has the advantage, -1: the target has it, 0: neither.
    static int CheckAdvantage(TovType attacker, TovType target);
};

}  // namespace battle
