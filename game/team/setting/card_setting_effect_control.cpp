#include "game/team/setting/card_setting_effect_control.h"

EffectControl::Plan CardSettingEffectControl::MakePlan() {
    Plan plan{.groups = {{0, {_omakaseButton}}, {1, {_stateButton}}, {2, {_sortButton}}, {3, _cardBaseList}},
              .images = _titleList};
    plan.images.insert(plan.images.end(), {_background, _base});
    return plan;
}
