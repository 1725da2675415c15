// One row of up to five rewards: what one run of a skipped quest brought. Its template is "Common/Parts/RewardRow".
#pragma once

#include "game/api/endpoints/quests.h"
#include "game/parts/rewards/reward_slot.h"

class ResultRewardListContent : public Component {
    FIELDS(ResultRewardListContent, Component,
        (std::vector<Ref<RewardSlot>>, _slots))

    // Rewards beyond the slots share the last one.
    void Create(const ResponseQuestSkip::RewardList& rewards);
};
