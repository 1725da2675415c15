#include "game/social/friends/friend_effect_control.h"

EffectControl::Plan FriendEffectControl::MakePlan() {
    Plan plan{.times = brisk, .images = {_background, _line}};
    for (int key = 0; const Ref<Object>& group : _groups) plan.groups[key++] = {group};
    return plan;
}
