// A screen from which quests are started: the map, the event list or the lobby. It keeps what its reply offers for a
// start, which the detail panel reads.
#pragma once

#include "engine/scene/object.h"
#include "game/api/endpoints/quests.h"

class QuestScreen : public Component {
    FIELDS(QuestScreen, Component,
        (Ref<Object>, _detailViewParent))  // for detail panels: "Quest/Prefabs/DetailView", which lies over the frame

    std::vector<ResponseQuestMap::MapDeckData> DeckInfo;
    std::vector<ResponseQuestMap::SupportUserData> SupporterInfo;
    std::vector<TrnItemData> RecoveryItemList;
};
