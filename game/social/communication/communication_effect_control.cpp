#include "game/social/communication/communication_effect_control.h"

#include <cmath>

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
