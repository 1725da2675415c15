// Gives an image the picture of a member of the team, once, when it is made.
#pragma once

#include "engine/ui/image.h"

namespace battle {

class GetCharacterSprites : public Component {
  public:
    enum class SpriteType { SortieSprite, SortieHighlightSprite, SortieAttribute, SubCharacterSprite };

    FIELDS(GetCharacterSprites, Component,
        (Ref<Image>, m_TargetImage)  // that of the own object when not set
        (SpriteType, m_SpriteType)
        (int, m_SpriteIndex))  // among those on the field, or those who wait

    void Awake() override;
    SpritePtr GetSprite() const;  // none for an empty place
};
ENUM_NAMES(GetCharacterSprites::SpriteType, SortieSprite, SortieHighlightSprite, SortieAttribute, SubCharacterSprite)

}  // namespace battle
