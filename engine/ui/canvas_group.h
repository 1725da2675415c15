// Makes everything at and below its object one: one transparency, one switch for its widgets, one for its touches.
#pragma once

#include "engine/scene/component.h"

class CanvasGroup : public Component {
    FIELDS(CanvasGroup, Component,
        (float, alpha, 1)
        (bool, interactable, true)
        (bool, takesTouch, true))
};
