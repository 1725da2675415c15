// The popup that a long press on a card opens wherever cards are picked: its sheet, over all but dialogs. It goes with its
// close button, a tap beside it, or its scene.
#pragma once

#include "engine/scene/tween.h"
#include "game/parts/cards/card_sheet.h"

class DeckCardDetailManager : public Component {
    FIELDS(DeckCardDetailManager, Component,
        (Ref<Object>, _panel)
        (Ref<CardSheet>, _sheet)
        (float, _time, 0.25f)
        (Ease, _easeType, Ease::InOutQuart))
    ACTIONS(DeckCardDetailManager, closeButtonClick)

    static void Open(const Card& card);  // does nothing for the empty card, and while one is open

    void SetCardDetail(const Card& card);
    void closeButtonClick();
};
