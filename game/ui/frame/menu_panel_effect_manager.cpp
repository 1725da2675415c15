#include "game/ui/frame/menu_panel_effect_manager.h"

#include "engine/scene/game.h"
#include "game/ui/frame/flicker.h"

namespace {
constexpr double lockSeconds = 1;
constexpr FlickerStep buttonsOn[] = {{0, 0},       {0.5f, 0.1f},  {0.2f, 0.1f},
                                     {0.8f, 0.1f}, {0.75f, 0.1f}, {1, 0.1f}};
constexpr FlickerStep blinks[] = {{1, 0},    {0.5f, 0.1f}, {1, 0.1f}, {0.5f, 0.1f},
                                  {1, 0.1f}, {0.5f, 0.1f}, {1, 0.1f}};
}  // namespace

void MenuPanelEffectManager::openMenuPanel() {
    const double now = Game::Current().RealTime();
    if (_isOpen || now < lockedUntil_) return;
    _isOpen = true;
    lockedUntil_ = now + lockSeconds;

    object().SetScale({0, 0, 1});
    Tween::Scale(object(), {1, 0.1f, 1}, 0.1f).With(Ease::InOutQuart).Then({this, [this] {
        Tween::Scale(object(), {1, 1, 1}, 0.1f).Only(Y).With(Ease::InOutQuart);
    }});
    Blink();
    Flicker(object(), buttonsOn, 0, {this, [this](float alpha) { SetAlpha(_buttons, alpha); }});
}

void MenuPanelEffectManager::closeMenuPanel() {
    if (!_isOpen) return;
    _isOpen = false;
    const double now = Game::Current().RealTime();
    if (now < lockedUntil_) lockedUntil_ = now + lockSeconds;

    Tween::Scale(object(), {1, 0.9f, 1}, 0.1f).Only(Y).Delay(0.2f).With(Ease::InOutQuart);
    Tween::Scale(object(), {0, 0, 1}, 0.1f).Only(X | Y).Delay(0.3f).With(Ease::InOutQuart);
    Blink();
}

void MenuPanelEffectManager::Blink() {
    if (Image* background = Get<Image>())
        Flicker(object(), blinks, 0,
                {background, [background](float alpha) { background->color.a = alpha; }});
}
