#pragma once

#include "engine/scene/routine.h"
#include "engine/ui/canvas_group.h"

// For buttons that pay and appear where players may still be tapping: makes them pale, and lets them work only once the
// taps have stopped, or after some seconds.
Routine WakeOnceCalm(CanvasGroup& buttons);
