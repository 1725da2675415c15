// What a draw gives away before any capsule is open: the rarer its cards, the more wardens drop onto the stage.
#pragma once

#include <span>
#include <vector>

#include "engine/base/random.h"

struct DrawHints {
    enum SdCharacterIndex { CENTER, LEFT_2, LEFT_1, RIGHT_1, RIGHT_2, RIGHT_3, LEFT_3, SlotCount };

    static DrawHints LotteryChanceUp(std::span<const int> rarities, Random& random);  // each from 1 to 5
    static bool DetectFromPercent(float percent, Random& random);

    float DelayOf(size_t choice) const;  // seconds until the warden of that place in the list falls

    bool _isGoldenCurtain = false;
    std::vector<int> _characterAnimationIndexList;  // slots, in the order of their choice
    std::vector<int> _delayCharacterIndexList;      // those of them that come late; one may stand here twice
};
