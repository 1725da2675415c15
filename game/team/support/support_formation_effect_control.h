// How the support screen comes and goes: the slot, the list and their buttons unfold before the background.
#pragma once

#include "game/ui/frame/effect_control.h"

class SupportFormationEffectControl : public EffectControl {
    FIELDS(SupportFormationEffectControl, EffectControl,
        (Ref<Object>, _abilityButton)
        (Ref<Object>, _changeOrderButton)
        (Ref<Object>, _changeCardToggle)
        (Ref<Object>, _cardBase)
        (Ref<Object>, _leaderObj)
        (Ref<Image>, _background))

  protected:
    Plan MakePlan() override;
};
