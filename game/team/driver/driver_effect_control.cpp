#include "game/team/driver/driver_effect_control.h"

EffectControl::Plan DriverEffectControl::MakePlan() {
    return {.times = {.beforeFade = 0.05f, .fade = 1.2f},
            .first = {_naviRightButton, _naviLeftButton, _iconMenu},
            .groups = {{1, {_teamButton}},
                       {2, {_cardStrengthen}},
                       {3, {_cardEvolution}},
                       {4, {_cardLimitBreakthrough}},
                       {5, {_cardList}},
                       {6, {_album}}},
            .images = {_background},
            .fades = {{{this, [this](float alpha) { _characters->alpha = alpha; }}}}};
}
