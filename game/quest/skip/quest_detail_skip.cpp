// The way from the detail panel through a skip.
#include "engine/base/log.h"
#include "game/api/connection_manager.h"
#include "game/app/options/option_manager.h"
#include "game/parts/reward_picture.h"
#include "game/quest/detail/quest_detail_manager.h"
#include "game/quest/skip/quest_skip_dialog.h"
#include "game/quest/skip/quest_skip_result_dialog.h"

void QuestDetailManager::questSkip() {
    if (!Screen()) return destroyObj();
    if (!IsEnoughAP()) return RecoverAp({this, [this] { questSkip(); }});
    const auto start = [this](int count, int deck) { CallQuestSkipApi(count, deck); };
    const auto cancel = [this] { destroyObj(); };
    auto* dialog =
        QuestSkipDialog::CreateTwoButton("スキップ回数選択", Screen()->DeckInfo, _title->text, apCost_,
                                         IntParse(_exp->text), {this, start}, {this, cancel});
    dialog->Show();
}

void QuestDetailManager::CallQuestSkipApi(int count, int deck) {
    APIQuestSkip request;
    request.mst_quest_map_id = QuestScreen::_lastPlaingMapId = _currentSelectMapId;
    request.mst_quest_area_id = QuestScreen::_lastPlaingAreaId = _currentSelectAreaId;
    request.quest_count = count;
    request.deck_id = deck;
    ConnectionManager::Request(this, request, {.success = [this](ResponseQuestSkip& reply) {
        OnSucsessQuestSkipApi(reply);
    }, .failure = [this](const Error&) { destroyObj(); }});
}

void QuestDetailManager::OnSucsessQuestSkipApi(ResponseQuestSkip& reply) {
    Log::Info("成功");
    Screen()->RecoveryItemList = reply.user_recovery_item_list;
    OptionManager::setAlarmApRecovery();

    std::vector<RewardInfo> rewards;
    for (const ResponseQuestSkip::RewardList& run : reply.quest_reward_list)
        rewards.insert(rewards.end(), run.reward_list.begin(), run.reward_list.end());
    RewardPicture::PreLoad(rewards, {this, [this, reply] {
        QuestSkipResultDialog::CreateOneButton("リザルト", reply)->Show();
        destroyObj();
    }});
}
