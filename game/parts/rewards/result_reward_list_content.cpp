#include "game/parts/rewards/result_reward_list_content.h"

void ResultRewardListContent::Create(const ResponseQuestSkip::RewardList& rewards) {
    size_t index = 0;
    for (const RewardInfo& reward : rewards.reward_list)
        _slots[std::min(index++, _slots.size() - 1)]->Show(reward);
}
