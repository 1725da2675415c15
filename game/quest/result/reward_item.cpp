#include "game/quest/result/reward_item.h"

#include "game/parts/rewards/reward_picture.h"

void RewardItem::SetRewardInfo(const RewardInfo& reward, bool isHostReward) {
    ItemCount = reward.value;
    IsHostReward = isHostReward;
    object().SetActive(false);
    RewardPicture::Fetch(object(), reward, {this, [this](SpritePtr picture) {
        Get<SpriteAnimation>()->SetPartPicture("item", std::move(picture));
    }});
}
