// How the character screen comes and goes: the hangar and its people appear slowly, then the arrows, then the buttons.
#pragma once

#include "engine/ui/canvas_group.h"
#include "game/ui/frame/effect_control.h"

class DriverEffectControl : public EffectControl {
    FIELDS(DriverEffectControl, EffectControl,
        (Ref<Object>, _naviRightButton)
        (Ref<Object>, _naviLeftButton)
        (Ref<Object>, _teamButton)
        (Ref<Object>, _cardStrengthen)
        (Ref<Object>, _cardEvolution)
        (Ref<Object>, _cardLimitBreakthrough)
        (Ref<Object>, _cardList)
        (Ref<Object>, _album)
        (Ref<Object>, _iconMenu)
        (Ref<Image>, _background)
        (Ref<CanvasGroup>, _characters))

  protected:
    Plan MakePlan() override;
};
