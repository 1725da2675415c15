// A screen from which quests are started: the map, the event list or the lobby. It keeps what its reply offers for a
// start, which the detail panel reads.
#pragma once

#include "game/api/endpoints/quests.h"
#include "game/app/frame/screen.h"

class QuestScreen : public Screen {
    FIELDS(QuestScreen, Screen,
        (Ref<Object>, _detailViewParent))  // for detail panels: "Quest/Prefabs/DetailView", which lies over the frame

    std::vector<ResponseQuestMap::MapDeckData> DeckInfo;
    std::vector<ResponseQuestMap::SupportUserData> SupporterInfo;
    std::vector<TrnItemData> RecoveryItemList;

    // As last chosen for a start: the next choice begins with them.
    int TeamNumber = 1, SupporterId = 0;
};
