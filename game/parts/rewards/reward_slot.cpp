#include "game/parts/rewards/reward_slot.h"

#include <fmt/format.h>

#include "game/parts/rewards/reward_picture.h"

void RewardSlot::Show(const RewardInfo& reward) {
    object().SetActive(bool(_icon->sprite));
    RewardPicture::Load(reward, {this, [this, count = reward.value](SpritePtr picture) {
        _icon->sprite = std::move(picture);
        _count->text = fmt::format("×{}", count);
        object().SetActive(true);
    }});
}
