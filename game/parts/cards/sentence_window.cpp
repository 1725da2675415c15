#include "game/parts/cards/sentence_window.h"

#include "engine/base/text.h"
#include "game/ui/frame/character_ticker_control.h"

void SentenceWindow::Show(const std::string& words) {
    std::string sentences = Replace(words, "。", "。\n");
    if (sentences.ends_with('\n')) sentences.pop_back();
    const bool fits = TryText(std::move(sentences)) || TryText(words);
    _text->SetEnabled(fits);
    _ticker->object().SetActive(!fits);
    if (!fits) CharacterTickerControl::Show(*_ticker, words);
}

bool SentenceWindow::TryText(std::string words) {
    _text->text = std::move(words);
    return _text->PreferredHeight() <= object().Size().y;
}
