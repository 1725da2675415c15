// One reward before it is taken, or one letter: picture, heading and the whole message. For missions and presents alike.
#pragma once

#include "engine/ui/image.h"
#include "game/ui/dialog/dialog_contents.h"

class RewardDialog : public DialogContents {
    FIELDS(RewardDialog, DialogContents,
        (Ref<Image>, _itemIcon)
        (Ref<Text>, _title)
        (Ref<Text>, _detail))

    struct Look {
        std::string frameTitle;
        SpritePtr icon;  // may be none
        std::string title, detail;
    };

    static RewardDialog* CreateOneButton(const Look& look, Callback<> closed);
    static RewardDialog* CreateTwoButton(const Look& look, Callback<> get);  // beside Cancel
};
