// Tells the player what went wrong, by the error's code.
#pragma once

#include "engine/scene/callback.h"
#include "game/api/error.h"

std::string TitleOf(const Error& error);

// `onButton` runs when the player has closed the message. Some errors lead elsewhere and never call it.
// Only a code of the game server's own answer is logged by its name: an HTTP status may have the same number.
void ShowError(const Error& error, Callback<> onButton = {}, bool isAnswer = true);
