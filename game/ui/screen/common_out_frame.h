// The frame that all screens outside battles share; its panel makes room for the lower edge of a notched display.
#pragma once

#include "engine/scene/object.h"

class CommonOutFrame : public Component {
    FIELDS(CommonOutFrame, Component, (Ref<Object>, _panel))

    static inline Ref<CommonOutFrame> instance;  // a scene that brings another one does not replace it

    void Awake() override;
};
