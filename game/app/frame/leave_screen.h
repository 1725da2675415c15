// How a screen is left by a button of its own: it folds, and then the scene changes while the frame folds too. Where the
// scene does not open, the screen unfolds again.
#pragma once

#include <string>

#include "engine/scene/component.h"

void LeaveScreen(Component* screen, std::string scene);
