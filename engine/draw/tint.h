// Colours all that is drawn of its object and below it: a whole figure fades, darkens or flashes white.
// A clip's "color" and "emission" curves drive it. On a canvas only `color` counts.
#pragma once

#include "engine/base/geometry.h"
#include "engine/scene/component.h"

class Tint : public Component {
    FIELDS(Tint, Component,
        (Color, color)                  // multiplied in
        (Color, emission, 0, 0, 0, 1))  // brightens meshes towards white
};
