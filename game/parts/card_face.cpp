#include "game/parts/card_face.h"

#include "game/assets/remote_picture.h"
#include "game/data/master/master_tables.h"

using Resources = ResourceManager;

void CardFace::ShowTovCard(int mstTovCardId, int level) {
    const MstTovCard* card = mstTovCardId ? Accessor::Load(MstData.mst_tov_card, mstTovCardId) : nullptr;
    if (!card) return ShowEmpty();
    RemotePicture::Show(*_icon, Resources::Icon, "icon_" + card->resource_name);
    Dress(Resources::LoadIncluedResource(Resources::ThumbTovCardFrame, card->rarity),
          Resources::LoadIncluedResource(Resources::ThumbTovCardAttribute, card->attribute),
          Resources::LoadIncluedResource(Resources::ThumbTovCardEvogauge, card->evolution_level), level);
}

void CardFace::ShowSceneCard(int mstSceneCardId, int level) {
    const MstSceneCard* card =
        mstSceneCardId ? Accessor::Load(MstData.mst_scene_card, mstSceneCardId) : nullptr;
    if (!card) return ShowEmpty();
    RemotePicture::Show(*_icon, Resources::Icon, "icon_" + card->resource_name);
    Dress(Resources::LoadIncluedResource(Resources::ThumbSceneCardFrame, card->rarity), nullptr, nullptr,
          level);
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
