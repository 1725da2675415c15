// Makes an ability from its design and from the strengths that its card or enemy has for each effect.
#pragma once

#include <optional>
#include <span>

#include "game/battle/engine/ability/ability_status.h"

struct AbilityList;

namespace battle {

struct AbilityStatusBuilder {
    // None, with a line in the log, when a record that the ability needs is missing.
    static std::optional<AbilityStatus> Create(int abilityId, std::span<const AbilityList> values);
};

}  // namespace battle
