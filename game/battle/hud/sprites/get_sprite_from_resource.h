// Gives an image a picture out of the battle's bundles, once, when it is made.
#pragma once

#include "engine/ui/image.h"

namespace battle {

class GetSpriteFromResource : public Component {
    FIELDS(GetSpriteFromResource, Component,
        (std::string, m_SpritePath)
        (Ref<Image>, m_TargetImage))  // that of the own object when not set

    void Awake() override;
};

}  // namespace battle
