#include "game/parts/rewards/result_reward_list_content.h"

#include <fmt/format.h>

#include "game/parts/rewards/reward_picture.h"

void ResultRewardListContent::Create(const ResponseQuestSkip::RewardList& rewards) {
    size_t index = 0;
    for (const RewardInfo& reward : rewards.reward_list) {
        const size_t slot = std::min(index++, _icons.size() - 1);
        RewardPicture::Load(reward, {this, [this, slot, count = reward.value](SpritePtr picture) {
            _icons[slot]->sprite = std::move(picture);
            _icons[slot]->SetEnabled(true);
            _counts[slot]->text = fmt::format("x{}", count);
        }});
    }
}
