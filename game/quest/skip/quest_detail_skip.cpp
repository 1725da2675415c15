// The way from the detail panel through a skip.
#include "engine/base/log.h"
#include "game/api/connection_manager.h"
#include "game/app/options/option_manager.h"
#include "game/data/last_played.h"
#include "game/parts/reward_picture.h"
#include "game/quest/detail/quest_detail_manager.h"
#include "game/quest/skip/quest_skip_dialog.h"
#include "game/quest/skip/quest_skip_result_dialog.h"
#include "game/ui/dialog/dialog_manager.h"

void QuestDetailManager::questSkip() {
    if (!Screen()) return destroyObj();
    if (!IsEnoughAP()) return RecoverAp({this, [this] { questSkip(); }});
    const auto start = [this](int count, int deck) { CallQuestSkipApi(count, deck); };
    QuestSkipDialog::CreateTwoButton("スキップ回数選択", Screen()->DeckInfo, _title->text, apCost_, expGain_,
                                     {this, start})
        ->Show();
}

void QuestDetailManager::CallQuestSkipApi(int count, int deck) {
    APIQuestSkip request;
    request.mst_quest_map_id = lastPlayed._lastPlaingMapId = _currentSelectMapId;
    request.mst_quest_area_id = lastPlayed._lastPlaingAreaId = _currentSelectAreaId;
    request.quest_count = count;
    request.deck_id = deck;
    // The frame stays within reach above the skip's dialog, so the answer may come when this scene has gone.
    ConnectionManager::Request(DialogManager::Instance(), request, {.success = &OnSucsessQuestSkipApi});
}

void QuestDetailManager::OnSucsessQuestSkipApi(ResponseQuestSkip& reply) {
    Log::Info("成功");
    if (QuestScreen* screen = Screen()) screen->RecoveryItemList = reply.user_recovery_item_list;
    OptionManager::setAlarmApRecovery();

    std::vector<RewardInfo> rewards;
    for (const ResponseQuestSkip::RewardList& run : reply.quest_reward_list)
        rewards.insert(rewards.end(), run.reward_list.begin(), run.reward_list.end());
    RewardPicture::PreLoad(rewards, {DialogManager::Instance(), [reply] {
        QuestSkipResultDialog::CreateOneButton("リザルト", reply)->Show();
    }});
}
