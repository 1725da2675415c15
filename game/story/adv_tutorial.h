// What a scenario of the tutorial tells it. The tutorial fills this in as its own, and decides where the game goes on.
#pragma once

#include "engine/scene/callback.h"

struct AdvTutorial {
    static inline Callback<> OnEnd;  // read to its end, or skipped
};
