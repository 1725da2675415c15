// What the deck screen asks the server to save: an edited team, a removal, or the team that it forms by itself.
#pragma once

#include "game/api/endpoints/decks.h"
#include "game/parts/team/team_member.h"

struct TeamRows {
    using Rows = std::vector<APIDeckFormation::DeckData>;

    static APIDeckFormation Order(int deckId, Rows rows);

    // Every character of the saved team, after a choice for one slot. A character that stood in another slot changes
    // places with what this one held.
    static Rows Edited(std::span<const TrnDeckData> saved, int setNo, const SlotChoice& choice);
    static Rows Without(int charaId);

    // Each character's strongest unit card, for so many characters at most, with the strongest scene cards that suit it
    // and that no stronger unit card has taken. The five with the highest sums are placed, the best one first.
    static Rows Automatic(std::span<const Card> owned, int characterCount);
};
