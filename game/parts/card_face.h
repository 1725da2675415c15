// A card as a small square, the same on every screen: its picture in the frame of its rarity, the marks of a unit card,
// and its level. Take the template "Common/Parts/CardFace" in, 96 points wide, and scale it; it takes no touches.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"

class CardFace : public Component {
    FIELDS(CardFace, Component,
        (Ref<Image>, _icon)
        (Ref<Image>, _rarityFrame)
        (Ref<Image>, _attributeIcon)
        (Ref<Image>, _evolGauge)
        (Ref<Text>, _level))

    // By the card's id in the design tables; one that they don't know is an empty place. Level 0 is not written.
    // The picture follows when it has arrived. A face may be used again and again.
    void ShowTovCard(int mstTovCardId, int level = 0);
    void ShowSceneCard(int mstSceneCardId, int level = 0);
    void ShowEmpty();

    void ShowLevel(int level);

  private:
    void Dress(SpritePtr frame, SpritePtr attribute, SpritePtr evolution, int level);
};
