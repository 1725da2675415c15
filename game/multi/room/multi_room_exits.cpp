// The ways out of the room: into the battle, by the player's own wish, and when the room is gone.
#include "engine/base/log.h"
#include "game/api/connection_manager.h"
#include "game/api/endpoints/events.h"
#include "game/app/frame/common_manager.h"
#include "game/app/options/option_manager.h"
#include "game/app/scenes/transition_manager.h"
#include "game/battle/setup/battle_parameter.h"
#include "game/multi/room/deck_data_string.h"
#include "game/multi/room/multi_room_control.h"
#include "game/rooms/room_player_controller.h"
#include "game/ui/dialog/dialog_manager.h"
#include "game/ui/dialog/simple_dialog.h"

namespace {

constexpr const char* RoomOutTitle = "退室確認";
constexpr const char* RoomOutMessage = "ルームを退室しますが\nよろしいでしょうか？";

void GoHome() { CommonManager::Instance()->homeButtonClick(); }
void GoBack() { CommonManager::Instance()->backButtonClick(); }

// A change of scene is refused while the one that brought the room is still ending.
Until SceneStands() {
    return Until{[] { return !TransitionManager::Instance()->IsTransition; }};
}

}  // namespace

void MultiRoomControl::ConnectQuestStart() {
    phase_ = Phase::Starting;
    _readyButton->SetActive(false);
    DialogManager::Instance()->RemoveAllDialogs();

    const RoomProperties room = Rooms().Client().Room().properties;
    APIMultiQuestStart request;
    request.mst_multi_quest_id = room.questId;
    request.difficulty = room.difficulty;
    request.room_id = Rooms().GetRoomId();
    request.deck_id = Rooms().SelectDeckNo;
    request.host = battle::BattleParameter::Instance().m_MultiHost;
    const auto start = [this, room, roomId = request.room_id](ResponseMultiQuestStart& reply) {
        if (phase_ != Phase::Starting) return;
        reply.MstQuestId = room.questId;
        reply.QuestDifficulty = room.difficulty;
        reply.RoomId = roomId;
        reply.BackgroundName = room.backgroundName;
        reply.BgmId = room.bgmId;
        if (RoomPlayerController* player = Rooms().OwnPlayer())
            player->_deckData = DeckDataString(reply.user_deck_list);
        battle::BattleParameter::Instance().SetQuestStart(std::move(reply));
        OptionManager::setAlarmApRecovery();
        GoToBattle();
    };
    ConnectionManager::Request(this, request, {.success = start, .failure = [this](const Error&) {
        Log::Info("クエスト開始通信失敗");
        if (phase_ != Phase::Starting) return;
        phase_ = Phase::StartFailed;
        _countDownSSRoot->object().SetActive(false);
        _readyButton->SetActive(true);
        _readyButton->GetInChildren<Text>()->text = "もう一度出発";
    }});
}

Routine MultiRoomControl::GoToBattle() {
    co_await SceneStands();
    CommonManager::Instance()->setEnd([] { TransitionManager::Instance()->LoadSceneEffect("BattleSetup"); });
}

// The frame has forgotten the last screen's wishes by now, and is not refreshed again for this one.
void MultiRoomControl::LoadedScene() {
    CommonManager::Instance()->setExceptionHomeAction({this, [this] { HomeButtonClick(); }});
    CommonManager::Instance()->setExceptionBackAction({this, [this] { BackButtonClick(); }});
}

void MultiRoomControl::HomeButtonClick() { AskToLeave(GoHome); }
void MultiRoomControl::BackButtonClick() { AskToLeave(GoBack); }

void MultiRoomControl::AskToLeave(void (*way)()) {
    SimpleDialog::CreateTwoButton(RoomOutTitle, RoomOutMessage, {this, [this, way] { Leave(way); }})->Show();
}

// Nothing starts from this room any more.
void MultiRoomControl::Stop() {
    phase_ = Phase::Over;
    for (Object* part :
         {&_countDownSSRoot->object(), _countWaitSSControl.Get(), _readyButton.Get(), _cancelButton.Get()})
        part->SetActive(false);
}

// Who is dismissed leaves at once, so that the next member need not wait until he has read why.
void MultiRoomControl::Dismiss() {
    Stop();
    Rooms().Disconnect();
    DialogManager::Instance()->RemoveAllDialogs();
    RoomNetworkManager::TellDisconnected({this, [this] { LineDisconnectionClose(); }});
}

void MultiRoomControl::LineDisconnectionClose() { Leave(GoBack); }

Routine MultiRoomControl::Leave(void (*way)()) {
    Stop();
    Rooms().Disconnect();
    co_await SceneStands();
    CommonManager::Instance()->setExceptionHomeAction({});
    CommonManager::Instance()->setExceptionBackAction({});
    way();
}
