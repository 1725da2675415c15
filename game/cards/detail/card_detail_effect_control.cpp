#include "game/cards/detail/card_detail_effect_control.h"

EffectControl::Plan CardDetailEffectControl::MakePlan() {
    Plan plan{.images = {_background}};
    for (int key = 0; const Ref<Object>& part : _parts) plan.groups[key++] = {part};
    return plan;
}
