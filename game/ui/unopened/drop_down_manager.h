// A drop-down whose options are pictures, each with another one for when it is chosen.
#pragma once

#include "game/ui/widgets/unrolling_drop_down.h"

class DropDownManager : public UnrollingDropDown {
    FIELDS(DropDownManager, UnrollingDropDown,
        (std::vector<SpritePtr>, _normalImageList)
        (std::vector<SpritePtr>, _selectImageList))  // none: the normal ones; so for single entries

    void setList(std::vector<SpritePtr> normalImageList, std::vector<SpritePtr> selectImageList);
    void setOptionSprite(bool isInit);

    void Awake() override;
    void OnSelected() override;
};
