#include "game/parts/cards/big_card.h"

#include "engine/ui/content.h"
#include "game/assets/remote_picture.h"

using Resources = ResourceManager;

namespace {

std::string FrameOf(const Card& card) {
    return Resources::IncludedPicture(card.IsUnit() ? Resources::TovCardFrame : Resources::SceneCardFrame,
                                      card.rarity);
}

}  // namespace

void BigCard::Prepare(const Card& card) { PreparePicture(FrameOf(card)); }

void BigCard::Show(const Card& card, Callback<> settled) {
    const auto part = Resources::LoadIncludedResource;
    const bool isUnit = card && card.IsUnit();
    _rarityFrame->sprite = card ? Sprite::Find(FrameOf(card)) : nullptr;
    _attributeIcon->sprite = isUnit ? part(Resources::TovCardAttribute, card.attribute) : nullptr;
    _evolGauge->sprite = isUnit ? part(Resources::TovCardEvogauge, card.evolution) : nullptr;
    if (!card) {
        for (Image* image : {_selectCard.Get(), _nameFrame.Get()}) {
            RemotePicture::Forget(*image);
            image->SetEnabled(false);
        }
        return settled();
    }
    awaited_ = 2;
    const Callback<> arrived{this, [this, settled] {
        if (--awaited_ == 0) settled();
    }};
    RemotePicture::Show(*_selectCard, Resources::Card, card.PictureName(), RemotePicture::Hide, arrived,
                        arrived);
    RemotePicture::Show(*_nameFrame, Resources::CardNamePlate, card.PlateName(), RemotePicture::Hide, arrived,
                        arrived);
}
