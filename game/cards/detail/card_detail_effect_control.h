// How the two screens of a single card come and go: their panels and buttons unfold one after another, the card last
// unless a button asks to be.
#pragma once

#include "game/ui/frame/effect_control.h"

class CardDetailEffectControl : public EffectControl {
    FIELDS(CardDetailEffectControl, EffectControl,
        (Ref<Image>, _background)
        (std::vector<Ref<Object>>, _parts))  // by the keys of targetClick

  protected:
    Plan MakePlan() override;
};
