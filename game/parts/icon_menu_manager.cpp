#include "game/parts/icon_menu_manager.h"

#include "game/audio/simple_audio_manager.h"
#include "game/parts/card_list/character_filter_menu.h"
#include "game/parts/communication_icon_manager.h"

void IconMenuManager::Close() {
    if (!std::exchange(_isOpen, false)) return;
    CharacterFilterMenu::Fold(*_openButton, *_listBase, false);
    _openButton->SetPosition({_openButton->Position().x, 0, 0});
    _listBase->SetScale({1, 0, 1});
}

void IconMenuManager::openButtonClick() {
    SimpleAudioManager::PlayClick();
    _isOpen = !_isOpen;
    CharacterFilterMenu::Fold(*_openButton, *_listBase, _isOpen);
}

void IconScroll::Show(std::span<const TrnCharacterData> characters) {
    std::vector<const TrnCharacterData*> released;
    for (const TrnCharacterData& character : characters)
        if (character.view_flg != 0) released.push_back(&character);
    const int count = static_cast<int>(released.size());
    _fixedScrollRect->SetEnabled(count > BASE_IN_COUNT);
    _infiniteScroll->instantiateItemCount = std::max(count, BASE_IN_COUNT);
    _infiniteScroll->setUpItem();
    auto item = _infiniteScroll->itemList.begin();
    for (const TrnCharacterData* character : released) {
        auto& cell = *(*item++)->Get<CommunicationIconManager>();
        cell.SetIcon(character->mst_character_id, character->communication_point, true);
        cell._icon->onClick.Add(this, [this, id = cell._mstCharacterId] { onClickIcon(id); });
    }
    Choose(chosenId_);
}

void IconScroll::Choose(int charaId) {
    chosenId_ = charaId;
    for (CommunicationIconManager* cell : object().GetAllInChildren<CommunicationIconManager>())
        cell->_ring->SetActive(cell->_mstCharacterId == charaId);
}
