#include "game/ui/unopened/drop_down_manager.h"

void DropDownManager::Awake() {
    UnrollingDropDown::Awake();
    setList(_normalImageList, _selectImageList);
}

void DropDownManager::setList(std::vector<SpritePtr> normalImageList,
                              std::vector<SpritePtr> selectImageList) {
    _normalImageList = std::move(normalImageList);
    _selectImageList = std::move(selectImageList);
    setOptionSprite(true);
    FollowOptions();
}

void DropDownManager::setOptionSprite(bool isInit) {
    if (isInit) options.assign(_normalImageList.size(), {});
    for (size_t i = 0; i < options.size() && i < _normalImageList.size(); i++) {
        const bool isChosen =
            !isInit && int(i) == value && i < _selectImageList.size() && _selectImageList[i];
        options[i].picture = isChosen ? _selectImageList[i] : _normalImageList[i];
    }
}

void DropDownManager::OnSelected() {
    UnrollingDropDown::OnSelected();
    setOptionSprite(false);
}
