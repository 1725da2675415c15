// Ends the program when the player presses the back key, unless the key ends the typing in a field.
#pragma once

#include "engine/scene/component.h"

class QuitOnEscapeOrBack : public Component {
    FIELDS(QuitOnEscapeOrBack, Component, )

    void Update() override;

  private:
    bool isTyping_ = false;
};
