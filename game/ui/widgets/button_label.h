// The words on a button, which stands above them in the tree: outlined in the shade of its colour, and pale and plain while
// it is off.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"

class ButtonLabel : public Component {
    FIELDS(ButtonLabel, Component, )

    void Awake() override;
    void LateUpdate() override;  // after the button has chosen its picture

  private:
    Ref<Image> button_;
    SpritePtr shown_;
    float outline_ = 0;
};
