// While it is on, blurs what stands on the screen once the camera of its object has drawn.
#pragma once

#include "engine/scene/component.h"

class Blur : public Component {
    FIELDS(Blur, Component,
        (float, size, 3)  // how far one pass reaches, in pixels
        (int, iterations, 2)
        (int, downSampling, 1))  // how many times the picture is halved first
};
