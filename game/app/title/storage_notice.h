// What the title says when this device does not keep what it should, and the way on that it offers.
#pragma once

#include "engine/scene/callback.h"

struct StorageNotice {
    static inline bool damageIsTold = false, fullIsTold = false;  // once in a run

    static void Tell(const Callback<>& clearCache);
    // An account that can't be stored would be lost at the end of the game: on a no, the player is told. Only where the
    // cache is not in use he can clear it.
    static bool CanKeepAccount(const Callback<>& clearCache = {});
};
