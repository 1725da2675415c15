// How the card-setting screen comes and goes: its buttons and panels unfold while the headings fade in.
#pragma once

#include "game/ui/frame/effect_control.h"

class CardSettingEffectControl : public EffectControl {
    FIELDS(CardSettingEffectControl, EffectControl,
        (Ref<Object>, _omakaseButton)
        (Ref<Object>, _stateButton)
        (Ref<Object>, _sortButton)
        (std::vector<Ref<Object>>, _cardBaseList)
        (Ref<Image>, _background)
        (Ref<Image>, _base)
        (std::vector<Ref<Image>>, _titleList))

  protected:
    Plan MakePlan() override;
};
