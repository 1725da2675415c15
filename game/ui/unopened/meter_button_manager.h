// Raises its event once for a tap, and in every frame while it is held longer, such as the plus beside a gauge.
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
