// Ends the program when the player presses the back key.
#pragma once

#include "engine/scene/component.h"

class QuitOnEscapeOrBack : public Component {
    FIELDS(QuitOnEscapeOrBack, Component, )

    void Update() override;
};
