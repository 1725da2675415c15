#include "game/social/communication/communication_effect_control.h"

#include <cmath>

EffectControl::Plan CommunicationEffectControl::MakePlan() {
    return {.first = {_iconMenu},
            .groups = {{0, {_name}},
                       {1, {_tovCardButton}},
                       {2, {_sceneCardButton}},
                       {3, {_profileButton}},
                       {4, {_presentButton}},
                       {5, {_comScenarioButton}},
                       {6, {_cardScenarioButton}}},
            .images = {_background},
            .fades = {{{this, [this](float alpha) { _character->alpha = alpha; }}}}};
}

void CommunicationEffectControl::fadeStart(Callback<> action) {
    _fadeImage->object().SetActive(true);
    FadeTo(1).Then({this, [this, action] {
        action();
        fadeEnd();
    }});
}

void CommunicationEffectControl::fadeEnd() {
    FadeTo(0).Then({this, [this] { _fadeImage->object().SetActive(false); }});
}

Tween& CommunicationEffectControl::FadeTo(float alpha) {
    const float now = _fadeImage->color.a;
    fade_.Stop();
    fade_ = Tween::Value(object(), now, alpha, DEFAULT_FADE_TIME * std::abs(alpha - now),
                         {this, [this](float value) { _fadeImage->color.a = value; }});
    return fade_.With(Ease::Linear);
}
