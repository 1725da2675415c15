#include "game/parts/cards/sentence_window.h"

#include "engine/base/text.h"
#include "game/ui/frame/character_ticker_control.h"

void SentenceWindow::Show(const std::string& words) {
    std::string sentences = Replace(words, "。", "。\n");
    if (sentences.ends_with('\n')) sentences.pop_back();
    const bool rests = Fits(std::move(sentences)) || Fits(words);
    _text->SetEnabled(rests);
    _ticker->object().SetActive(!rests);
    if (!rests) CharacterTickerControl::Show(*_ticker, words);
}

bool SentenceWindow::Fits(std::string words) {
    _text->text = std::move(words);
    return _text->PreferredHeight() <= object().Size().y;
}
