#include "game/parts/card_face.h"

#include <fmt/format.h>

#include "game/assets/remote_picture.h"

using Resources = ResourceManager;

void CardFace::Show(const Card& card) { Show(card, card.id ? card.level : 0); }

void CardFace::Show(const Card& card, int level) {
    if (!card) return ShowEmpty();
    RemotePicture::Show(*_icon, Resources::Icon, card.IconName());
    const auto part = Resources::LoadIncludedResource;
    if (!card.IsUnit())
        return Dress(part(Resources::ThumbSceneCardFrame, card.rarity), nullptr, nullptr, level);
    Dress(part(Resources::ThumbTovCardFrame, card.rarity),
          part(Resources::ThumbTovCardAttribute, card.attribute),
          part(Resources::ThumbTovCardEvogauge, card.evolution), level);
}

void CardFace::ShowEmpty() {
    RemotePicture::Forget(*_icon);
    _icon->sprite = Sprite::Find("Common/Sprites/0000_icn_empty");
    _icon->SetEnabled(true);
    Dress(nullptr, nullptr, nullptr, 0);
}

void CardFace::ShowLevel(int level) { _level->text = level > 0 ? fmt::format("Lv.{}", level) : ""; }

void CardFace::Dress(SpritePtr frame, SpritePtr attribute, SpritePtr evolution, int level) {
    _rarityFrame->sprite = std::move(frame);
    _attributeIcon->sprite = std::move(attribute);
    _evolGauge->sprite = std::move(evolution);
    ShowLevel(level);
}
