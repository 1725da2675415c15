// One reward before it is taken, or one letter: picture, heading and the whole message. For missions and presents alike.
#pragma once

#include "game/rewards/reward_line.h"
#include "game/ui/dialog/dialog_contents.h"

class RewardDialog : public DialogContents {
    FIELDS(RewardDialog, DialogContents,
        (Ref<RewardSlot>, _slot)
        (Ref<Text>, _title)
        (Ref<Text>, _detail))

    static RewardDialog* CreateOneButton(std::string frameTitle, const RewardNote& note, Callback<> closed);
    // `get` stands beside Cancel.
    static RewardDialog* CreateTwoButton(std::string frameTitle, const RewardNote& note, Callback<> get);
};
