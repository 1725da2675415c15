#include "game/app/scenes/transition_fade.h"

#include "engine/scene/game.h"
#include "engine/ui/image.h"

Routine TransitionFade::Cover() {
    if (!_fadeImage) {
        Object* cover = Object::Create("FadeImage", &object());
        cover->SetSize({1136, 640});
        _fadeImage = cover->Add<Image>();
        _fadeImage->sprite = Sprite::Find("Common/Sprites/Kit/white");
        _fadeImage->color = color.WithAlpha(0);
    }
    _fadeImage->object().SetActive(true);
    const int fade = ++fades_;
    while (_fadeImage && _fadeImage->color.a < 1 && fade == fades_) {
        co_await NextFrame();
        if (_fadeImage) _fadeImage->color.a += Game::Current().RealDeltaTime() / seconds;
    }
    co_await NextFrame();  // the full cover is seen once before anything changes below it
}

Routine TransitionFade::Uncover() {
    const int fade = ++fades_;
    while (_fadeImage && _fadeImage->color.a > 0 && fade == fades_) {
        co_await NextFrame();
        if (_fadeImage) _fadeImage->color.a -= Game::Current().RealDeltaTime() / seconds;
    }
    if (_fadeImage && fade == fades_) _fadeImage->object().SetActive(false);
}

void TransitionFade::StartEffect(std::function<void()> covered) { CoverThen(std::move(covered)); }
void TransitionFade::EndEffect(std::function<void()> uncovered) { UncoverThen(std::move(uncovered)); }

Routine TransitionFade::CoverThen(std::function<void()> covered) {
    co_await Cover();
    if (covered) covered();
}

Routine TransitionFade::UncoverThen(std::function<void()> uncovered) {
    co_await Uncover();
    if (uncovered) uncovered();
}
