// The help that a screen shows at the player's first visit. Screens ask for it here; whoever has such pages fills it in.
#pragma once

#include <string>

#include "engine/scene/callback.h"

struct SceneTutorialManager {
    static inline Callback<std::string, int> Open;  // the scene, and which of its helps
};
