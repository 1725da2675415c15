// A name or description in a panel that may be too narrow for it: slides in, waits, scrolls out on the left and comes
// again, for as long as it is shown. A text that fits stays where it slid to.
#pragma once

#include "engine/ui/text.h"

class CharacterTickerControl : public Component {
    FIELDS(CharacterTickerControl, Component,
        (std::string, _abilityDescription)   // what it says
        (float, _fontSize, 19)
        (Color, _Color, 0.27f, 0.27f, 0.27f, 1)
        (float, _textPanelWidth))  // the parent's width when it is 0

    // Runs the words in a text's place, colour and size; its parent is the panel. The same words run on undisturbed.
    static void Show(Text& text, std::string words);

    void Start() override;

  private:
    void SlideIn();
    void ScrollOut();

    float width_ = 0;
};
