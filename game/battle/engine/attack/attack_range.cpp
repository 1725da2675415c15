#include "game/battle/engine/attack/attack_range.h"

#include "game/data/master/abilities.h"

namespace battle {

AttackRange::AttackRange(const MstAttackTarget& design)
    : AttackRange(static_cast<RangeType>(design.range), static_cast<TargetType>(design.target),
                  design.count) {}

}  // namespace battle
