// A screen from which quests are started: the map, the event list or the lobby. It keeps what its reply offers for a
// start, which the detail panel reads, and what all these screens remember across a battle.
#pragma once

#include "engine/scene/object.h"
#include "game/api/endpoints/quests.h"

class QuestScreen : public Component {
    FIELDS(QuestScreen, Component,
        (Ref<Object>, _detailViewParent))  // for detail panels: "Quest/Prefabs/DetailView", which lies over the frame

    std::vector<ResponseQuestMap::MapDeckData> DeckInfo;
    std::vector<ResponseQuestMap::SupportUserData> SupporterInfo;
    std::vector<TrnItemData> RecoveryItemList;

    // What was played last, 0 for nothing. The screen that the player comes back to reads it, and clears it.
    static inline int _lastPlaingMapId = 0, _lastPlaingAreaId = 0;
    static inline int _lastMapEventMapId = 0, _lastDifficultyEventQuestId = 0;
    static inline int _lastMultiQuestId = 0, _lastMultiQuestDifficulty = 0;
};
