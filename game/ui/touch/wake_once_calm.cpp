#include "game/ui/touch/wake_once_calm.h"

#include "engine/scene/game.h"
#include "engine/ui/input.h"

Routine WakeOnceCalm(CanvasGroup& buttons) {
    constexpr double calmSeconds = 1.2;   // some tap once a second
    constexpr double longestSeconds = 5;  // by then, taps are meant for the buttons
    buttons.takesTouch = false;
    buttons.alpha = 0.4f;
    const double end = Game::Current().RealTime() + longestSeconds;
    for (double calm = 0; calm < calmSeconds && Game::Current().RealTime() < end;) {
        co_await NextFrame();
        const bool isTouched = Input::Current().IsDown() || Input::Current().WentUp();
        calm = isTouched ? 0 : calm + Game::Current().RealDeltaTime();
    }
    buttons.takesTouch = true;
    buttons.alpha = 1;
}
