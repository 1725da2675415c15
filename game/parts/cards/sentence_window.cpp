#include "game/parts/cards/sentence_window.h"

#include "game/ui/frame/character_ticker_control.h"

void SentenceWindow::Show(const std::string& sentence) {
    _text->text = sentence;
    const bool fits = _text->PreferredHeight() <= object().Size().y;
    _text->SetEnabled(fits);
    _ticker->object().SetActive(!fits);
    if (!fits) CharacterTickerControl::Show(*_ticker, sentence);
}
