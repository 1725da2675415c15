#include "game/story/archive/story_drop_down_manager.h"

#include <algorithm>

#include "game/data/master/master_tables.h"
#include "game/story/archive/story_cell.h"

void StoryDropDownManager::CreateOptionList(const std::vector<TrnAdvData>& entries, AdvType tab) {
    options.clear();
    _filterIdList.clear();
    AddOption("全件表示", 0);
    for (const TrnAdvData& entry : entries) {
        const MstAdv* adv = MstData.mst_adv.Find(entry.mst_adv_id);
        if (!adv) continue;
        const int id = NumberAt(StoryCell::FilterIdsOf(*adv, tab), 0);
        if (std::ranges::count(_filterIdList, id) == 0) AddOption(entry.title, id);
    }
    value = 0;
    FollowOptions();
}

void StoryDropDownManager::AddOption(std::string text, int filterId) {
    options.emplace_back().text = std::move(text);
    _filterIdList.push_back(filterId);
}

Object* StoryDropDownManager::CreateItem(const DropDownOption& option, const Object& original) {
    DropDownOption shown = option;
    if (&option == &options[size_t(value)]) shown.text = "<color=#00BFFF>" + option.text + "</color>";
    return UnrollingDropDown::CreateItem(shown, original);
}
