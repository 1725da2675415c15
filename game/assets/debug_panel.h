// What the loaders know of the developer's panel, which fills this in while it exists.
#pragma once

#include <string>

#include "engine/scene/callback.h"

struct DebugPanel {
    static inline Callback<const std::string&> PutMessage;
    static inline bool IsEffectOn = true;  // battles fetch the fighters' own effects
};
