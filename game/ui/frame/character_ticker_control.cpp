#include "game/ui/frame/character_ticker_control.h"

#include "engine/scene/tween.h"

void CharacterTickerControl::Show(Text& text, std::string words) {
    Object& object = text.object();
    if (auto* running = object.Get<CharacterTickerControl>()) {
        if (running->_abilityDescription == words) return;
        running->Destroy();
        Tween::StopAll(object);
    }
    text.text.clear();
    auto& ticker = *object.Add<CharacterTickerControl>();
    ticker._abilityDescription = std::move(words);
    ticker._fontSize = text.size;
    ticker._Color = text.color;
}

void CharacterTickerControl::Start() {
    if (_textPanelWidth == 0 && object().Parent()) _textPanelWidth = object().Parent()->Size().x;
    Text& text = *object().GetOrAdd<Text>();
    text.text = _abilityDescription;
    text.size = _fontSize;
    text.color = _Color;
    text.rich = true;
    text.wrap = false;
    text.align = TextAlign::Left;
    text.lineSpacing = 0.6f;
    width_ = text.PreferredWidth();
    object().SetRect(
        {.anchorMin = {1, 0.5f}, .anchorMax = {1, 0.5f}, .pivot = {0, 0.5f}, .sizeDelta = {width_, 30}});
    SlideIn();
}

void CharacterTickerControl::SlideIn() {
    Tween::Move(object(), {-(_textPanelWidth - 20) / 2, 0, 0}, 1)
        .Only(X)
        .With(Ease::InOutQuad)
        .Then({this, [this] {
        if (_textPanelWidth <= width_ + 10) ScrollOut();
    }});
}

void CharacterTickerControl::ScrollOut() {
    Tween::Move(object(), {-width_ * 1.5f, 0, 0}, width_ / 80)
        .Only(X)
        .Delay(2)
        .With(Ease::Linear)
        .Then({this, [this] {
        object().SetPosition({_textPanelWidth / 2, 0, 0});
        SlideIn();
    }});
}
