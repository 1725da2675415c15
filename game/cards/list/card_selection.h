// The cards that the player has picked in the card list, in the order of his taps: those to be converted, or those whose
// protection is to change. It also says what each mode of the list lays over a card.
#pragma once

#include "game/parts/card_list/card_cell.h"

class CardSelection {
  public:
    static constexpr size_t limit = 30;

    explicit CardSelection(Card::ViewType view = Card::ViewType::DEFAULT) : view_(view) {}

    // Picks a card, or puts it back. Protected cards and those of a team cannot be converted, and at the limit
    // nothing more is picked but to lift its protection.
    void Toggle(const Card& card);
    // The cards are these now. A pick stays unless it is gone, or its protection has changed meanwhile.
    void Renew(std::span<const Card> cards);
    const std::vector<Card>& Cards() const { return cards_; }
    int Energy() const;

    void Mark(const Card& card, CardMarks& marks) const;

  private:
    // Has nothing left to gain from the growth that it would be chosen for.
    bool IsMax(const Card& card) const;

    Card::ViewType view_;
    std::vector<Card> cards_;
};
