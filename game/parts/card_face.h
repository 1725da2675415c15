// A card as a small square, the same on every screen: its picture in the frame of its rarity, the marks of a unit card,
// and its level. Take the template "Common/Parts/CardFace" in, 96 points wide, and scale it; it takes no touches.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/data/card/card.h"

class CardFace : public Component {
    FIELDS(CardFace, Component,
        (Ref<Image>, _icon)
        (Ref<Image>, _rarityFrame)
        (Ref<Image>, _attributeIcon)
        (Ref<Image>, _evolGauge)
        (Ref<Text>, _level))

    // The empty card is an empty place. Level 0 is not written, nor is that of a card that nobody owns.
    // The picture follows when it has arrived. A face may be used again and again.
    void Show(const Card& card);
    void Show(const Card& card, int level);
    void ShowTovCard(int mstId, int level = 0) { Show(Card::Of(CardType::TOV, mstId), level); }
    void ShowSceneCard(int mstId, int level = 0) { Show(Card::Of(CardType::SCENE, mstId), level); }
    void ShowEmpty();

    void ShowLevel(int level);

  private:
    void Dress(SpritePtr frame, SpritePtr attribute, SpritePtr evolution, int level);
};
