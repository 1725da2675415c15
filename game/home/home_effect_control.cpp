#include "game/home/home_effect_control.h"

EffectControl::Plan HomeEffectControl::MakePlan() {
    return {
        .groups = {{0, {_eventBanner, _leftNaviButton, _rightNaviButton}},
                   {1, {_eventButton}},
                   {2, {_gachaButton}},
                   {3, {_characterButton}},
                   {4, {_questButton}},
                   {5, {_infoButton}},
                   {6, {_presentButton}},
                   {7, {_missionButton}},
                   {8, {_supportButton}}},
        .images = {_background},
        .fades = {{{this, [this](float alpha) { _characterList->alpha = alpha; }}},
                  {{this, [this](float alpha) { _homeCircle->color.a = alpha; }}, FADE_SPRITE_ANIM_TIME}}};
}
