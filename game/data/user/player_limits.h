// Where a player's numbers end, for the client and the server alike.
#pragma once

struct PlayerLimits {
    static constexpr int END_STEP = 9999;        // of the tutorial: it is finished
    static constexpr int RECOVERABLE_AP = 9999;  // items raise AP no further
};
