// One row of up to five rewards with their counts: what one run of a skipped quest brought. Its template is
// "Common/Parts/RewardRow".
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/api/endpoints/quests.h"

class ResultRewardListContent : public Component {
    FIELDS(ResultRewardListContent, Component,
        (std::vector<Ref<Image>>, _icons)
        (std::vector<Ref<Text>>, _counts))  // one for each icon

    // Rewards beyond the slots share the last one.
    void Create(const ResponseQuestSkip::RewardList& rewards);
};
