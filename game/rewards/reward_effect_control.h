// How the mission screen and the present box come: the panel first, then their tabs, filters and buttons, while the place
// and its warden appear.
#pragma once

#include "engine/ui/widgets/scroll_view.h"
#include "game/ui/frame/effect_control.h"

class RewardEffectControl : public EffectControl {
    FIELDS(RewardEffectControl, EffectControl,
        (Ref<Object>, _missionBase)
        (std::vector<Ref<Object>>, _groups)  // by their keys
        (Ref<Image>, _background)
        (Ref<Image>, _character)
        (Ref<Object>, _contentParent))

    // Asks for the entry; the list does not scroll until its end.
    static void Enter(ScrollView& list);

    void Start() override;

  protected:
    Plan MakePlan() override;
};
