// What the panels beside a card say of it. A screen that says something its own way changes that text.
#pragma once

#include <string>

#include "game/data/card/card.h"

struct CardTexts {
    // Each number over its limit, "12/30". The stats are the formula's, at the card's level and at its highest,
    // unless others are given.
    static CardTexts Of(const Card& card);
    static CardTexts Of(const Card& card, const CardStats& stats, const CardStats& limits);
    static CardTexts Plain(const Card& card);  // the card's own numbers, without limits

    std::string CardName, CardLevel, EvolutionCount, LimitBreakCount;
    std::string Ability;  // its level, among the numbers
    std::array<std::string, 4> Stats;
    std::string AbilityName, AbilityLevel, AbilityDetail;
};
