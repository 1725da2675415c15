// The way from the detail panel into the battle, and to more AP where it is lacking.
#include "engine/base/log.h"
#include "game/api/endpoints/shop.h"
#include "game/app/frame/screen.h"
#include "game/app/options/option_manager.h"
#include "game/battle/setup/battle_parameter.h"
#include "game/data/last_played.h"
#include "game/parts/item_use_scroll_dialog.h"
#include "game/quest/detail/quest_detail_manager.h"
#include "game/quest/start/friend_select_dialog.h"

void QuestDetailManager::ShowFriendSelect() {
    const QuestScreen* screen = Screen();
    if (!screen) return destroyObj();
    auto* dialog = FriendSelectDialog::CreateTwoButton(
        _title->text, screen->DeckInfo, screen->SupporterInfo,
        {this, [this](FriendSelectCharacterCell* supporter, int deck) { OnTapQuestStart(supporter, deck); }});
    dialog->Restore(screen->TeamNumber, screen->SupporterId);
    dialog->Show();
}

void QuestDetailManager::OnTapQuestStart(const FriendSelectCharacterCell* supporter, int deck) {
    Screen()->TeamNumber = deck;
    if (supporter) Screen()->SupporterId = supporter->FriendId;
    if (!IsEnoughAP()) return RecoverAp({this, [this] { ShowFriendSelect(); }});
    if (!supporter) return;
    lastPlayed.event = {};
    _difficultyQuestData ? ConnectDifficultyQuestStart(*supporter, deck)
                         : ConnectQuestStart(*supporter, deck);
}

template <class Api>
void QuestDetailManager::ConnectStart(Api request, const FriendSelectCharacterCell& supporter, int deck) {
    request.support_trn_user_id = supporter.FriendId;
    request.support_leader_mst_chara_id = supporter.FriendMstCharacterId;
    request.deck_id = deck;
    const Callback<typename Api::Reply&> depart{this, [this](typename Api::Reply& reply) {
        NoteQuest(reply);
        battle::BattleParameter::Instance().SetQuestStart(std::move(reply));
        OptionManager::setAlarmApRecovery();
        Screen::Leave("BattleSetup");
    }};
    Screen()->Send(request, depart);
}

void QuestDetailManager::ConnectQuestStart(const FriendSelectCharacterCell& supporter, int deck) {
    APIQuestStart request;
    request.mst_quest_map_id = lastPlayed._lastPlayingMapId = _currentSelectMapId;
    request.mst_quest_area_id = lastPlayed._lastPlayingAreaId = _currentSelectAreaId;
    ConnectStart(request, supporter, deck);
}

void QuestDetailManager::ConnectDifficultyQuestStart(const FriendSelectCharacterCell& supporter, int deck) {
    APIEventDifficultyQuestStart request;
    request.mst_event_difficulty_quest_id = _difficultyQuestData->mst_event_difficulty_quest_id;
    request.difficulty = _difficultyQuestData->difficulty;
    lastPlayed.event._lastDifficultyEventQuestId = request.mst_event_difficulty_quest_id;
    ConnectStart(request, supporter, deck);
}

void QuestDetailManager::NoteQuest(ResponseQuestStart& reply) const {
    Log::Info("クエスト開始通信成功");
    reply.MstQuestMapId = _currentSelectMapId;
    reply.MstQuestAreaId = _currentSelectAreaId;
}

void QuestDetailManager::NoteQuest(ResponseEventDifficultyQuestStart& reply) const {
    reply.MstQuestId = _difficultyQuestData->mst_event_difficulty_quest_id;
    reply.QuestDifficulty = _difficultyQuestData->difficulty;
    reply.BackgroundName = _difficultyQuestData->background_name;
    reply.BgmId = _difficultyQuestData->mst_bgm_id;
}

void QuestDetailManager::RecoverAp(Callback<> again) {
    const QuestScreen* screen = Screen();
    if (!screen) return destroyObj();
    ItemUseScrollDialog::CreateTwoButton("AP回復", "アイテムを使用してAPを回復します。",
                                         screen->RecoveryItemList, {this, [again](int itemId, int count) {
        CallItemUseApi(itemId, count, again);
    }})->Show();
}

void QuestDetailManager::CallItemUseApi(int itemId, int count, Callback<> again) {
    APIItemUse request;
    request.mst_item_id = itemId;
    request.item_num = count;
    Screen()->Send(request, [again](ResponseItemUse& reply) {
        Screen()->RecoveryItemList = std::move(reply.user_item_list);
        OptionManager::setAlarmApRecovery();
        Log::Info("成功");
        again();
    });
}
