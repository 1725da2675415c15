// Components of a sprite animation's template that prepare it when it starts.
#pragma once

#include "game/assets/sprite_anim_list.h"

namespace battle {

// Plays the animation at or below it as a list's entry says, and lets it go at its end.
class SpriteAnimRootSetting : public Component {
    FIELDS(SpriteAnimRootSetting, Component, )

    std::optional<SpriteAnimParam> Param;

    void Setup();
    void Start() override { Setup(); }
};

// Shows the scene cards of those on the field, three places a slot. Each child is a place, whose own first child is the
// animation that gets the card's picture.
class SpriteAnimCardIntroductionControl : public Component {
    FIELDS(SpriteAnimCardIntroductionControl, Component, )

    void Start() override;
};

}  // namespace battle
