// How a profile comes and goes: the place and the leader fade, and three panels unfold, the one with the name last.
#pragma once

#include "game/ui/frame/effect_control.h"

class ProfileEffectControl : public EffectControl {
    FIELDS(ProfileEffectControl, EffectControl,
        (Ref<Object>, _userData)
        (Ref<Object>, _commentBase)
        (Ref<Object>, _stateBase)
        (Ref<Image>, _background)
        (Ref<Image>, _character)
        (bool, _isBrisk))  // another's profile has waited for its reply already

    void Start() override;

  protected:
    Plan MakePlan() override;
};
