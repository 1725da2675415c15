// How the archive comes and goes.
#pragma once

#include "game/ui/frame/effect_control.h"

class StoryEffectControl : public EffectControl {
    FIELDS(StoryEffectControl, EffectControl,
        (std::vector<Ref<Image>>, _images)
        (std::vector<Ref<Object>>, _parts))  // the list, the four tabs and the filters

  protected:
    Plan MakePlan() override {
        Plan plan{.times = brisk, .images = _images};
        for (int key = 0; const Ref<Object>& part : _parts) plan.groups[key++] = {part};
        return plan;
    }
};
