// How the deck screen comes and goes.
#pragma once

#include "game/ui/frame/effect_control.h"

class DeckEffectControl : public EffectControl {
    FIELDS(DeckEffectControl, EffectControl,
        (Ref<Image>, _background)
        (Ref<Object>, _omakaseButton)
        (Ref<Object>, _abilityButton)
        (Ref<Object>, _supportButton)
        (std::vector<Ref<Object>>, _cardBase)
        (Ref<Object>, _teamNumImage))

  protected:
    Plan MakePlan() override;
};
