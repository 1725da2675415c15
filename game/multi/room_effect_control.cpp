#include "game/multi/room_effect_control.h"

void RoomEffectControl::Start() {
    constexpr float breath = 1.8f;  // seconds
    for (const Ref<Image>& figure : _images)
        Tween::MoveBy(figure->object(), {0, 8, 0}, breath).With(Ease::InOutSine).BackAndForth();
    setStart();
}

EffectControl::Plan RoomEffectControl::MakePlan() {
    Plan plan{.times = brisk, .images = _images};
    for (int key = 0; const Ref<Object>& group : _groups) plan.groups[key++] = {group};
    return plan;
}
