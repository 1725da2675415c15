// A button such as the plus beside a gauge. A tap raises its event once. A hold raises it in every frame, beginning
// after half a second.
#pragma once

#include "engine/ui/widgets/button.h"

class MeterButtonManager : public Button {
    FIELDS(MeterButtonManager, Button, (Event<>, _event))

    void Update() override;
    void OnPressed(const Pointer&) override;
    void OnReleased(const Pointer&) override;
    void OnLeft(const Pointer&) override;

  private:
    static constexpr float tapSeconds = 0.5f;
    void LetGo();

    float _downTime = 0;
    bool _isButtonDown = false;
};
