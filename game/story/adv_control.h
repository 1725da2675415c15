// What the scene "Adv" is to play. A screen sets it, then changes to that scene.
#pragma once

#include "game/data/master/scenarios.h"

struct AdvControl {
    static inline int _mstAdvId = 0;
    static inline AdvType _advType{};
};
