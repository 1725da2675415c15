// Lets a figure breathe for as long as it is there: it stretches a little, or rises.
#pragma once

#include "engine/scene/tween.h"

class Breathing : public Component {
    FIELDS(Breathing, Component,
        (float, stretch, 1)
        (float, rise))

    void Start() override {
        constexpr float seconds = 1.8f;
        Tween::Scale(object(), {1, stretch, 1}, seconds).With(Ease::InOutSine).BackAndForth();
        Tween::MoveBy(object(), {0, rise, 0}, seconds).With(Ease::InOutSine).BackAndForth();
    }
};
