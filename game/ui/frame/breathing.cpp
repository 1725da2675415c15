#include "game/ui/frame/breathing.h"

#include "engine/scene/tween.h"

void Breathing::Start() {
    constexpr float seconds = 1.8f;
    Tween::Scale(object(), {1, stretch, 1}, seconds).With(Ease::InOutSine).BackAndForth();
    Tween::MoveBy(object(), {0, rise, 0}, seconds).With(Ease::InOutSine).BackAndForth();
}
