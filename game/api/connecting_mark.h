// The mark that turns while a request is under way. It shows only when the server takes its time, so that quick
// replies don't make the screen flicker; what it lies on takes all touches from the start.
#pragma once

#include "engine/ui/image.h"

class ConnectingMark : public Component {
    FIELDS(ConnectingMark, Component,
        (Ref<Image>, mark))

  public:
    void Awake() override;
    void Update() override;

  private:
    double begin_ = 0;
};
