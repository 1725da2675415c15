// How the lobby and the room come in: their panels unfold while their figures appear.
#pragma once

#include "game/ui/frame/effect_control.h"

class RoomEffectControl : public EffectControl {
    FIELDS(RoomEffectControl, EffectControl,
        (std::vector<Ref<Object>>, _groups)
        (std::vector<Ref<Image>>, _images))

    void Start() override;

  protected:
    Plan MakePlan() override;
};
