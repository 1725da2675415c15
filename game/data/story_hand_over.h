// Where the archive of stories is to open: whoever changes to the scene "Story" may say so here, and the archive takes
// it. It leaves its own place here while a scenario plays.
#pragma once

#include "game/data/master/scenarios.h"
#include "game/data/per_login.h"

struct StoryHandOver {
    static constexpr float noPosition = -1000;

    AdvType _targetStoryType{};  // the tab; none: the first
    float _backupContentPosition = noPosition;
    int _filterCharaId = 0;  // this character's stories alone
};

inline auto& storyHandOver = PerLogin<StoryHandOver>();
