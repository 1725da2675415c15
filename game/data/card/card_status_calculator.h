// A card's stats by its level, for the server and the screens alike. The steps are taken in 32-bit floats and in this
// order: any other way changes the last digit of some results.
#pragma once

#include <array>
#include <string_view>

// One stat at level 1, at the design's highest level, and after all limit breaks; by ParamIndex.
using ParamList = std::array<int, 3>;

struct CardStatusCalculator {
    enum StatusType { HP, ATK, DEF, AGI };

    static ParamList GetDefaultParamList(std::string_view text);  // "100|1000|1400"; what is missing is 0

    // `defaultMaxLevel` is the design's highest level. At that level the two may differ by one.
    static int CalcUpdateParam(const ParamList& list, int defaultMaxLevel, int currentLevel);
    static int CalcMaxParam(const ParamList& list, int defaultMaxLevel, int updateMaxLevel);
};
