// An ability in words, as the card screens show it.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "game/data/master/cards.h"

struct AbilityText {
    std::string name, description;
};

struct AbilityUtility {
    // Puts the values in for "{0}" to "{3}"; doubled braces stand for single ones, and an item without a value stays.
    // Without values the text is left alone; more than four give an empty one.
    static std::string SetAbilityText(std::string_view text, const std::vector<int>& values);

    // Both texts are empty where the design has no such ability.
    static AbilityText Describe(int mstAbilityId, const std::vector<int>& values);
    // The designed strength of each effect at a place of its list; the last one where the list is shorter.
    static std::vector<int> DesignValues(int mstAbilityId, ParamIndex place);
};
