// What each way of growing a card will cost and give, before the server is asked. The server has the last word.
#pragma once

#include <span>

#include "game/data/card/card.h"

struct StrengthenPlan {
    // The energy that the card lacks for a level; 0 when it has enough, or when the design has no such level.
    static int Cost(const Card& card, int level);
    static int AffordableLevels(const Card& card, int energy);  // above its own, up to its limit
};

struct EvolutionPlan {
    struct Item {
        int id = 0, needed = 0;
    };

    static EvolutionPlan Of(const Card& card);

    Card evolved;  // at the level and limit breaks of the card, with its stats; empty after the last stage
    std::vector<Item> items;
    int coins = 0;
};

struct LimitBreakPlan {
    static constexpr size_t SELECT_MAX_COUNT = 20;

    static bool IsMaterial(const Card& base, const Card& other);
    static LimitBreakPlan Of(const Card& base, std::span<const Card> materials);
    bool HasRoomFor(const Card& material) const;  // no ability level of it would be lost

    Card broken;  // the base card with its new ability level and limit breaks
    int coins = 0;
};
