// What the scene "Adv" is to play.
#pragma once

#include <string>
#include <vector>

#include "game/data/master/scenarios.h"

struct AdvControl {
    // Fades to the scene, which plays the scenarios one after the other and then comes back by itself.
    static void Play(AdvType type, std::vector<int> mstAdvIds);
    // The same for whoever changes the scene himself. Nothing of an earlier start is left.
    static void Prepare(AdvType type, std::vector<int> mstAdvIds);

    static inline int _mstAdvId = 0;
    static inline AdvType _advType{};
    static inline std::vector<int> _communicationMstAdvIds;  // still to play, the running one first
    static inline std::string _lastSceneName;                // where to return to
};
