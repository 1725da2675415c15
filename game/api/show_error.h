// Tells the player what went wrong, by the error's code.
#pragma once

#include <functional>

#include "game/api/error.h"

// `onButton` runs when the player has closed the message. Some errors lead elsewhere and never call it.
void ShowError(const Error& error, std::function<void()> onButton = {});
