#include "game/battle/stage/sorting/battle_sort_setting.h"

#include <algorithm>

#include "engine/base/text.h"

namespace battle {

std::shared_ptr<const BattleSortSetting> BattleSortSetting::Create(std::string_view text) {
    if (text.empty()) return nullptr;
    const auto setting = std::make_shared<BattleSortSetting>();
    for (const std::string& line : Split(text, '\n')) {
        const std::string_view path = Trim(std::string_view(line).substr(0, line.find('#')));
        if (path.empty()) continue;
        if (path == AutoSortObjectLabel)
            setting->m_OtherObjectOrder = static_cast<int>(setting->m_SortedNodePaths.size());
        setting->m_SortedNodePaths.emplace_back(path);
    }
    return setting;
}

int BattleSortSetting::GetLockOrder(std::string_view path) const {
    const auto found = std::ranges::find(m_SortedNodePaths, path);
    if (found == m_SortedNodePaths.end()) return 0;
    return static_cast<int>(found - m_SortedNodePaths.begin()) - m_OtherObjectOrder;
}

}  // namespace battle
