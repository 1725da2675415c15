#include "game/data/card/owned_cards.h"

#include <algorithm>

const Card* OwnedCards::Find(const Card& meant) const {
    const auto found = std::ranges::find_if(
        all, [&meant](const Card& card) { return card.type == meant.type && card.id == meant.id; });
    return found == all.end() ? nullptr : &*found;
}

void OwnedCards::Grow(const Card& grown, std::span<const Card> usedUp) {
    for (const Card& material : usedUp)
        std::erase_if(all, [&material](const Card& card) { return card.Is(material); });
    const Card* before = Find(grown);
    areCurrent = before != nullptr;
    if (before) all[before - all.data()] = grown;
}
