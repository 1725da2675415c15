// A card at full size: its picture in the frame of its rarity, its name plate and the marks of a unit card. Take the
// template "Common/Parts/Cards/BigCard" in, at any size of 5 by 7; it takes no touches.
#pragma once

#include "engine/scene/callback.h"
#include "engine/ui/image.h"
#include "game/data/card/card.h"

class BigCard : public Component {
    FIELDS(BigCard, Component,
        (Ref<Image>, _selectCard)
        (Ref<Image>, _rarityFrame)  // the plate and the marks are below it
        (Ref<Image>, _nameFrame)
        (Ref<Image>, _attributeIcon)
        (Ref<Image>, _evolGauge))

    // Picture and plate follow; until then, and for the empty card, its back shows. `settled` is called once both have
    // come or failed, perhaps at once, unless another card is shown first.
    void Show(const Card& card, Callback<> settled = {});
    static void Prepare(const Card& card);  // decodes its frame on another thread
    bool HasPictures() const { return _selectCard->enabled && _nameFrame->enabled; }

  private:
    int awaited_ = 0;
};
