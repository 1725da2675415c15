// What the panels that tell of a quest share. There is one at a time: a folded one lives until the next opens or the
// scene ends.
#pragma once

#include "engine/ui/image.h"
#include "game/data/user/items.h"
#include "game/parts/folding_panel.h"

class DetailPanel : public FoldingPanel {
    FIELDS(DetailPanel, FoldingPanel, )

    void Awake() override;

  protected:
    static void ShowReward(Image& image, const RewardInfo& reward,
                           Callback<> shown = {});  // of a known kind only
};
