// Where the archive of stories is to open. A screen calls ScrollInit, says what it wants, and changes to the scene
// "Story". The archive keeps its own place here while a scenario plays.
#pragma once

#include "game/data/master/scenarios.h"

struct StoryHandOver {
    static constexpr float noPosition = -1000;

    static void ScrollInit() {
        _backupContentPosition = noPosition;
        _targetStoryType = {};
    }

    static inline AdvType _targetStoryType{};  // the tab; none: the first
    static inline float _backupContentPosition = noPosition;
    static inline int _filterCharaId = 0;  // from the screen of gifts: this character's stories alone
};
