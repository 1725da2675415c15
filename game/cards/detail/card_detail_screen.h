// What the two screens of a single card share: its sheet, and the way to its story.
#pragma once

#include "game/parts/cards/card_sheet.h"

class CardDetailScreen : public Component {
    FIELDS(CardDetailScreen, Component,
        (Ref<CardSheet>, _sheet)
        (Ref<Object>, _storyButton))
    ACTIONS(CardDetailScreen, storyButtonClick)

    void storyButtonClick();

  protected:
    void ShowTitle();
    void Show(const Card& card, CardTexts texts);
    void Unfold();
    void Leave(std::string scene);
};
