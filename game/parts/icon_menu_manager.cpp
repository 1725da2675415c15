#include "game/parts/icon_menu_manager.h"

#include <fmt/format.h>

#include "game/app/audio/simple_audio_manager.h"
#include "game/assets/remote_picture.h"
#include "game/data/card/card_hand_over.h"
#include "game/parts/card_list/character_filter_menu.h"

void IconMenuManager::OnEnable() {
    if (!std::exchange(_isOpen, false)) return;
    CharacterFilterMenu::Fold(*_openButton, *_listBase, false);
    _openButton->SetPosition({_openButton->Position().x, 0, 0});
    _listBase->SetScale({1, 0, 1});
}

void IconMenuManager::openButtonClick() {
    SimpleAudioManager::Instance()->PlaySE("velk_se001");
    _isOpen = !_isOpen;
    CharacterFilterMenu::Fold(*_openButton, *_listBase, _isOpen);
}

Routine IconScroll::CreateScrollItems() {
    co_await Until{[] { return !cardHandOver._characterDataList.empty(); }};
    std::vector<int> ids;
    for (const auto& [id, character] : cardHandOver._characterDataList)
        if (character.view_flg != 0) ids.push_back(id);
    const int count = static_cast<int>(ids.size());
    _fixedScrollRect->SetEnabled(count > BASE_IN_COUNT);
    _infiniteScroll->instantateItemCount = std::max(count, BASE_IN_COUNT);
    _infiniteScroll->setUpItem();
    auto item = _infiniteScroll->itemList.begin();
    for (const int id : ids) SetIconData(id, **item++);
}

void IconScroll::SetIconData(int id, Object& item) {
    Button& icon = *item.GetInChildren<Button>();
    icon.object().SetActive(true);
    RemotePicture::Show(*icon.object().Get<Image>(), ResourceManager::CharacterIcon,
                        fmt::format("icon_{:03}_01", id), RemotePicture::Keep);
    icon.onClick.Add(this, [this, id] { onClickIcon(id); });
}
