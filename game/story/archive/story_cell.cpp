#include "game/story/archive/story_cell.h"

#include <fmt/format.h>

#include <algorithm>

#include "game/assets/remote_picture.h"

std::string StoryCell::IconOf(int mstCharacterId) { return fmt::format("icon_{:03}_01", mstCharacterId); }

std::vector<int> StoryCell::FilterIdsOf(const MstAdv& adv, AdvType tab) {
    return tab == AdvType::Event ? std::vector{adv.mst_adv_id} : adv.FilterIdList();
}

void StoryCell::SetScenarioData(const MstAdv& adv, AdvType tab, Callback<> play) {
    tab_ = tab;
    filterIds_ = FilterIdsOf(adv, tab);
    play_ = std::move(play);
    _title->text = adv.title;
    _description->text = adv.flavor_text;
    RemotePicture::Show(*_charaIcon, ResourceManager::CharacterIcon, IconOf(adv.mst_character_id));
}

bool StoryCell::BelongsTo(AdvType tab, int filterId) const {
    return tab == tab_ && (filterId == 0 || std::ranges::count(filterIds_, filterId) > 0);
}
