#include "game/quest/result/reward_item.h"

void RewardItem::SetRewardInfo(const RewardInfo& reward, bool isHostReward) {
    ItemCount = reward.value;
    IsHostReward = isHostReward;
    object().SetActive(false);
    _slot->ShowPicture(reward);
}
