// Who is still to come on. A fighter's panel comes with him, and only what is shown knows when that is.
#pragma once

#include <set>

#include "game/battle/engine/fighter/battle_character_status.h"

namespace battle {

class Arrivals {
  public:
    // Lists of fighters may have empty places.
    void Await(const auto& fighters) {
        for (const auto& fighter : fighters)
            if (fighter) awaited_.insert(&*fighter);
    }
    void Enter(const auto& fighters) {
        for (const auto& fighter : fighters)
            if (fighter) awaited_.erase(&*fighter);
    }
    bool IsAwaited(const BattleCharacterStatus& fighter) const { return awaited_.contains(&fighter); }

  private:
    std::set<const BattleCharacterStatus*> awaited_;
};

}  // namespace battle
