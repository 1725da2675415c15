// Lists everything that was just received in one go, from missions or from the present box. If there was no room for
// some of it, the first line says so.
#pragma once

#include "engine/ui/widgets/scroll_view.h"
#include "game/rewards/reward_line.h"
#include "game/ui/dialog/dialog_contents.h"

class AllMissionDialog : public DialogContents {
    FIELDS(AllMissionDialog, DialogContents,
        (Ref<ScrollView>, _scrollRect)
        (Ref<Object>, _contents)
        (Prefab, _missionListContentPrefab))

    enum Messages { Plain, Scrolling };

    static AllMissionDialog* CreateOneButton(std::string title, std::vector<RewardNote> notes,
                                             Messages messages, bool isBoxFull);

    void OnShowComplete() override;
};
