// Cards in rows that scroll, in the order in which they were given. Only the rows in view have cells, so six hundred cards
// cost what forty do. Take the template "Common/Parts/Cards/CardGrid" in, at any size.
#pragma once

#include <span>

#include "engine/scene/template.h"
#include "engine/ui/widgets/scroll_view.h"
#include "game/parts/card_list/card_cell.h"

class CardGrid : public Component {
    FIELDS(CardGrid, Component,
        (Ref<ScrollView>, _scrollView)
        (Prefab, _cardCellPref)
        (Vec2, pitch, 108, 108)   // from one cell to the next
        (bool, centersOneRow))  // that is not full

    static constexpr int Order = 100;  // follows the view once that has moved, in the same frame

    Callback<const Card&, CardMarks&>
        onMark;                         // asked whenever a card comes into view; only isNew is set already
    Callback<Card> onTap, onLongPress;  // a long press that somebody hears is no tap

    void Show(std::vector<Card> cards);  // stays scrolled as far as it was, if they reach that far
    void UpdateMarks();                  // onMark has something else to say
    const std::vector<Card>& Cards() const { return cards_; }
    std::span<const Card> InView() const;
    size_t IndexOf(const Card& card) const;  // their number when it is not among them

    float FreeHeight() const;  // below the last row, in points
    float Offset() const { return _scrollView->Offset(); }
    void ScrollTo(float offset);
    // Scrolls until the card is in view, and gives its cell, which is named after its index in Cards().
    CardCell& Reveal(size_t index);

    void LateUpdate() override { Follow(); }

  private:
    struct Slot {
        Ref<CardCell> cell;
        std::optional<size_t> index;  // of the card that it shows
    };

    Vec2 WindowSize() const { return _scrollView->content->Parent()->Size(); }
    size_t Columns() const;
    size_t FirstInView() const;
    CardMarks MarksOf(const Card& card) const;
    void Follow();
    void Fill(size_t slot, size_t index);
    void MakeCell(size_t slot);
    void OnClick(size_t slot);
    void OnLongPress(size_t slot);

    std::vector<Card> cards_;
    std::vector<Slot> slots_;  // card i stands in slot i modulo their number
};
