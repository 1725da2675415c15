// Which cards a list shows and in what order, by the keys of the sort dialog.
#pragma once

#include <span>

#include "game/data/card/card.h"

struct CardSort {
    enum SortType { RARE, GET, CHARA, LEVEL, SE, MOBILITY, ATTACK, DEFENSE, TOTAL };
    enum Order { ASC, DESC };

    // Descending is the exact reverse of ascending. Cards that nobody owns, as in the album, go by the highest stats of
    // their design, and keep their order under GET, LEVEL and TOTAL.
    static void Sort(SortType type, Order order, std::vector<Card>& cards);

    static bool SuitsCharacter(const Card& card, int mstCharacterId);  // every card suits 0
    // Its rarity is among the keys, and so is its attribute if it is a unit card.
    static bool PassesFilter(const Card& card, std::span<const std::string> filterList);
};
