// Ends the program when the player presses the back key.
#pragma once

#include "engine/ui/input.h"

class QuitOnEscapeOrBack : public Component {
    FIELDS(QuitOnEscapeOrBack, Component, )

    void Update() override {
        const Input& input = Input::Current();
        if (input.KeyWentDown(Key::Escape) || input.KeyWentDown(Key::Back)) Game::Current().quit = true;
    }
};
