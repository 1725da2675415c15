// A text that pins nodes of a model behind or before those that are sorted by their depth:
//
//     Scene/Shadow       # drawn first
//     @AutoSortObjects   # all that is not named
//     Scene/Flash        # drawn last
#pragma once

#include <memory>
#include <string>
#include <vector>

namespace battle {

class BattleSortSetting {
  public:
    static constexpr std::string_view AutoSortObjectLabel = "@AutoSortObjects";

    static std::shared_ptr<const BattleSortSetting> Create(std::string_view text);  // none for an empty one

    const std::vector<std::string>& SortedNodePaths() const { return m_SortedNodePaths; }
    int GetLockOrder(std::string_view path) const;  // 0 among those not named, below 0 behind them

  private:
    int m_OtherObjectOrder = -1;
    std::vector<std::string> m_SortedNodePaths;
};

}  // namespace battle
