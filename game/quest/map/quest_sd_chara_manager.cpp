#include "game/quest/map/quest_sd_chara_manager.h"

namespace {

struct Step {
    float tilt, height;
};
constexpr Step steps[] = {{5, 50}, {0, 40}, {-5, 50}, {0, 40}};
constexpr float stepSeconds = 0.15f, restSeconds = 0.4f;

}  // namespace

Routine QuestSDCharaManager::Hover() {
    for (;;) {
        for (const Step& step : steps) {
            const float seconds = stepSeconds / MENU_ANIMATION_RATE;
            Tween::Rotate(*_base, Quat::Euler({0, 0, step.tilt}), seconds).With(Ease::Linear);
            const Tween rise = Tween::Move(object(), {0, step.height, 0}, seconds).Only(Y).With(Ease::Linear);
            co_await Until{[rise] { return rise.IsDone(); }};
        }
        co_await Seconds(restSeconds / MENU_ANIMATION_RATE);
    }
}
