#include "game/parts/rewards/reward_slot.h"

#include <fmt/format.h>

#include "game/assets/reward.h"
#include "game/parts/rewards/reward_picture.h"

void RewardSlot::Show(const RewardInfo& reward) {
    if (!Reward::Of(RewardType(reward.present_type), reward.present_id)) return;
    RewardPicture::Show(*_icon, reward);
    _count->text = fmt::format("x{}", reward.value);
    object().SetActive(true);
}
