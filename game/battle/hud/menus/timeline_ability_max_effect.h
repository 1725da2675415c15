// Lets the image of its object pop once each time that it is shown: it grows and fades.
#pragma once

#include "engine/scene/object.h"

namespace battle {

class TimelineAbilityMaxEffect : public Component {
    FIELDS(TimelineAbilityMaxEffect, Component, )

    void OnEnable() override;
    void OnDisable() override;
};

}  // namespace battle
