// One row of the options: how loud music, effects or voices are, in five steps or none. The player's choice is heard at
// once and kept on the device.
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"

class VolumeControl : public Component {
  public:
    enum class Channel { Bgm, Se, Voice };
    FIELDS(VolumeControl, Component,
        (Channel, channel)
        (std::vector<Ref<Image>>, _levels)        // the five steps
        (Ref<Object>, _onLabel)
        (Ref<Object>, _offLabel)                  // shows when nothing is heard
        (Ref<Text>, _vol)
        (std::vector<SpritePtr>, _volFullList)    // for each step
        (std::vector<SpritePtr>, _volNullList))
    ACTIONS(VolumeControl, volumeButtonClick)

    static constexpr int MAX_VOLUME_RANK = 5;

    void Awake() override;  // as it was left
    void volumeButtonClick(int volumeRank);
};
ENUM_NAMES(VolumeControl::Channel, Bgm, Se, Voice)
