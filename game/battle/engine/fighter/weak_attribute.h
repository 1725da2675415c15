// An enemy's table of weapon types: how many percent of its damage a hit by each of them does.
#pragma once

#include <array>
#include <optional>
#include <string_view>

#include "game/battle/engine/battle_types.h"

namespace battle {

class WeakAttribute {
  public:
    WeakAttribute() = default;
    // Such as "1:150|4:50": pairs of weapon type and percentage.
    explicit WeakAttribute(std::string_view text);

    bool HasTable() const { return hasTable_; }
    std::optional<float> Percentage(WeaponType type) const {
        const auto index = static_cast<unsigned>(type);
        if (index >= percentages_.size()) return {};
        return percentages_[index];
    }

  private:
    bool hasTable_ = false;
    std::array<std::optional<float>, 7> percentages_;
};

}  // namespace battle
