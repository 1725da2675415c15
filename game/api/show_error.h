// Tells the player what went wrong, by the error's code.
#pragma once

#include "engine/scene/callback.h"
#include "game/api/error.h"

std::string TitleOf(const Error& error);

// `onButton` runs when the player has closed the message. Some errors lead elsewhere and never call it.
void ShowError(const Error& error, Callback<> onButton = {});
