// How the quest map comes and goes: what stands above the map unfolds, one after another.
#pragma once

#include "game/ui/frame/effect_control.h"

class QuestEffectControl : public EffectControl {
    FIELDS(QuestEffectControl, EffectControl,
        (Ref<Object>, _eventButton)
        (Ref<Object>, _chapter)
        (Ref<Object>, _allStar))

  protected:
    Plan MakePlan() override;
};
