// Lets a figure breathe for as long as it is there: it stretches a little, or rises.
#pragma once

#include "engine/scene/component.h"

class Breathing : public Component {
    FIELDS(Breathing, Component,
        (float, stretch, 1)
        (float, rise))

    void Start() override;
};
