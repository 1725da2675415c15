// One of the presents to choose from. The server sends only its number: it is a unit card if there is one of that
// number, else a scene card, else an item.
#pragma once

#include <optional>

#include "game/data/card/card.h"
#include "game/data/user/items.h"

struct Candidate {
    static std::optional<Candidate> Of(int mstId);  // none when no table knows it

    RewardInfo AsItem() const;

    int mstId = 0;
    std::string name;
    Card card;  // empty for an item
};
