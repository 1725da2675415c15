// The scene "MultiRoom": who is in the room, what they say, and the countdown. The host starts it, or a full room does;
// when his has run out, every member asks the server for the quest and goes to the battle. The room ends with its host.
#pragma once

#include "engine/anim/sprite_animation.h"
#include "engine/scene/game.h"
#include "engine/scene/template.h"
#include "game/app/frame/screen.h"
#include "game/multi/room/multi_room_member_cell.h"
#include "game/rooms/room_network_manager.h"

class MultiRoomControl : public Screen {
    FIELDS(MultiRoomControl, Screen,
        (Ref<Text>, _questNameText)
        (Ref<Text>, _questDifficultyText)
        (Ref<Text>, _roomIdText)
        (Ref<Image>, _bossImage)
        (Ref<Object>, _roomMemberParent)  // shrinks when its cells are wider than it
        (Prefab, _cellPrefab)
        (Ref<Object>, _readyButton)
        (Ref<Object>, _cancelButton)
        (Ref<Image>, _gameSpeedButton)
        (Ref<Object>, _countWaitSSControl)
        (Ref<Text>, _troubleText)  // on a plate, which shows while nothing can go on
        (Ref<SpriteAnimation>, _countDownSSRoot))  // its length is the countdown's
    ACTIONS(MultiRoomControl, OnClickChat, OnClickReady, OnClickCancel, OnClickBattleSpeed)

    static MultiRoomControl* Instance() { return Game::Current().Find<MultiRoomControl>(); }  // or none

    void Start() override;
    void Update() override;
    bool OnBack() override { return AskToQuit(""); }
    bool OnHome() override { return AskToQuit("Home"); }

    void OnClickChat();
    void OnClickReady();  // also asks again for a quest that did not start
    void OnClickCancel();
    void OnClickBattleSpeed();

  private:
    enum class Phase { Gathering, Starting, StartFailed, Over };

    void SetHooks();
    void UpdateMember(const std::vector<RoomPlayer>& players, int max);
    void ShowMembers(const std::vector<RoomPlayer>& players, int max);
    MultiRoomMemberCell* CellOf(int ownerId) const;  // or none
    void ChangeHost(int hostId);
    void Chat(int ownerId, int chatId);
    void ChangeBattleSpeed();

    void SetStatus(ROOM_STATUS status);
    void ChangeRoomReady(ROOM_STATUS status);
    void ShowCountdown(bool isShown);
    void Tick();
    std::string_view Trouble() const;  // or empty

    void ConnectQuestStart();
    bool AskToQuit(const std::string& scene);
    void Quit(std::string scene);
    void Stop();
    void Dismiss();
    void LineDisconnectionClose() { Quit(""); }

    std::vector<Ref<MultiRoomMemberCell>> roomMemberCellList;
    Phase phase_ = Phase::Gathering;
    int secondsCounted_ = 0;
    float secondsOverdue_ = 0;  // since the countdown has run out
    bool _autoStart = false;    // the others have left for the battle: this client counts down by itself
};
