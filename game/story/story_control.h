// Where the scene "Story", the archive, is to open. A screen sets it, then changes to that scene.
#pragma once

#include "game/data/master/scenarios.h"

struct StoryControl {
    static constexpr float noPosition = -1000;

    static void ScrollInit() {
        _backupContentPosition = noPosition;
        _targetStoryType = {};
    }

    static inline AdvType _targetStoryType{};  // the tab; none: the first
    static inline float _backupContentPosition = noPosition;
};
