#include "game/social/profile/profile_effect_control.h"

void ProfileEffectControl::Start() {
    constexpr float breath = 1.8f;  // seconds
    Tween::Scale(_character->object(), {1, 1.012f, 1}, breath).With(Ease::InOutSine).BackAndForth();
}

EffectControl::Plan ProfileEffectControl::MakePlan() {
    return {.times = _isBrisk ? brisk : Times{.beforeFade = 0.05f},
            .groups = {{0, {_userData}}, {1, {_commentBase}}, {2, {_stateBase}}},
            .images = {_background, _character}};
}
