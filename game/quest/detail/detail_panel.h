// What the panels that tell of a quest share. There is one at a time: a folded one lives until the next opens or the
// scene ends.
#pragma once

#include "engine/scene/template.h"
#include "game/data/user/items.h"
#include "game/parts/folding_panel.h"

class DetailPanel : public FoldingPanel {
    FIELDS(DetailPanel, FoldingPanel,
        (Prefab, _rewardSlot))

    void Awake() override;

  protected:
    Object* AddReward(Object& line, const RewardInfo& reward);  // hidden when its kind is not known
};
