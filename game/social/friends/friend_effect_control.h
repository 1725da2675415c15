// How the friend screen comes and goes: its panels, tabs and buttons in any order, and the list's panel last.
#pragma once

#include "game/ui/frame/effect_control.h"

class FriendEffectControl : public EffectControl {
    FIELDS(FriendEffectControl, EffectControl,
        (std::vector<Ref<Object>>, _groups)  // by their keys
        (Ref<Image>, _background)
        (Ref<Image>, _line))

  protected:
    Plan MakePlan() override;
};
