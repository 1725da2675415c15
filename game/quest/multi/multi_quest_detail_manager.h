// The panel of a quest for several players. It leads through the choice of a team into a room: a new one from the event
// list, another player's from the lobby.
#pragma once

#include "game/quest/detail/quest_detail_manager.h"
#include "game/rooms/room_network_manager.h"

class MultiQuestDetailManager : public QuestDetailManager {
    FIELDS(MultiQuestDetailManager, QuestDetailManager, )
    using Quest = ResponseQuestEventList::MultiQuestData;
    using Options = RoomNetworkManager::RoomCustomParam;

    // With the id and the listed options of a room to join; without them the player opens one.
    void setMultiQuestDetail(const Quest& quest, int lobbyId, std::optional<std::string> roomId = {},
                             std::optional<Options> options = {});
    void setQuestDetail(const TrnQuestData&) override { RefuseQuest(); }
    void setQuestDetail(const ResponseQuestEventList::EventDifficultyQuestData&) override { RefuseQuest(); }

    std::string Mark() const override {  // the room, or the difficulty of a new one
        return _roomId.value_or(std::to_string(_multiQuestData.difficulty));
    }

    void startButtonClick() override;

  private:
    static void RefuseQuest();
    void ShowDeckSelect();
    void CheckAp(int deck, Options typed);
    void AskAgain(std::string why);
    void EnterLobby();
    void JoinedLobby();
    void JoinedRoom();
    void JoinFailed(RoomRefusal refusal);
    void DestroyConnectingObject();

    Quest _multiQuestData;
    int _lobbyId = 0;
    std::optional<std::string> _roomId;
    std::optional<Options> _roomCustomParam;
    std::optional<Options> typed_;  // once he has pressed the start in the choice of team
    Ref<Object> _connectingCanvas;
};
