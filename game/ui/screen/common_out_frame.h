// The brass line around the game, seen in the bars of a screen of another shape. It comes with the title and stays; on
// the notched display it follows the game upwards.
#pragma once

#include "engine/scene/object.h"

class CommonOutFrame : public Component {
    FIELDS(CommonOutFrame, Component, (Ref<Object>, _panel))

    static inline Ref<CommonOutFrame> instance;  // a scene that brings another one does not replace it

    void Awake() override;
};
