// What the player has played last, 0 for nothing. The screen that he comes back to reads it, and clears it.
#pragma once

#include "game/data/per_login.h"

struct LastPlayed {
    int _lastPlayingMapId = 0, _lastPlayingAreaId = 0;
    // The newest area, as it was when the quest screen last opened on the newest map. Who has played that one comes back
    // to the newest map, which his win may have opened.
    int _newMapAreaId = 0;

    struct Event {
        int _lastDifficultyEventQuestId = 0;
        int _lastMultiQuestId = 0, _lastMultiQuestDifficulty = 0;
    } event;
};

inline auto& lastPlayed = PerLogin<LastPlayed>();
