// The message that runs through the footer: slides in, and when it is too long for the footer scrolls out on the left,
// tells that it is over, and goes.
#pragma once

#include "engine/scene/callback.h"
#include "engine/ui/text.h"

class TickerControl : public Component {
    FIELDS(TickerControl, Component, )

    Callback<> _action;  // the message has left
    Ref<Object> marker;  // over when it is past this; without one when it has scrolled to its end

    void Start() override;
    void Update() override;

  private:
    void OnComplete();
    void objDestroy();

    bool scrolls_ = false;
};
