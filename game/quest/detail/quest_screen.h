// A screen from which quests are started: the map, the event list or the lobby. It keeps what its reply offers for a
// start, which the detail panel reads. Who leaves it while he prepares a quest finds that one open when he comes back.
#pragma once

#include "game/api/endpoints/quests.h"
#include "game/app/frame/screen.h"

class QuestScreen : public Screen {
    FIELDS(QuestScreen, Screen,
        (Ref<Object>, _detailViewParent))  // for detail panels: "Quest/Prefabs/DetailView", which lies over the frame

    std::vector<ResponseQuestMap::MapDeckData> DeckInfo;
    std::vector<ResponseQuestMap::SupportUserData> SupporterInfo;
    std::vector<TrnItemData> RecoveryItemList;

    // As last made here. It outlasts a look at a team or a profile, but no battle: the next one begins with the first.
    struct Choice {
        int team = 1, supporter = 0;
        // For the quest that is being prepared alone.
        int runs = 1;
        std::string password;  // of a room
        bool isHidden = false;
        std::string quest;  // its panel's Mark; the screen opens that panel once it has its list
    } choice;

  protected:
    Choice ChoiceToKeep() const;  // with the quest whose panel is open, for the screen's Place
};
