#include "game/quest/detail/scenario_quest_detail.h"

#include "engine/base/log.h"
#include "game/data/last_played.h"
#include "game/data/master/master_tables.h"
#include "game/story/adv_control.h"
#include "game/ui/object_util.h"

void ScenarioQuestDetail::SetScenarioQuestDetail(const TrnQuestData& quest) {
    _mstQuestAreaId = quest.mst_quest_area_id;
    if (const MstQuestArea* area = Accessor::Load(MstData.mst_quest_area, _mstQuestAreaId))
        _title->text = area->section + area->title;
    for (const RewardInfo& reward : quest.reward_list) SetRewardItem(reward);
    _unreadNote->SetActive(quest.quest_area_clear_rank == 0);
    _readNote->SetActive(quest.quest_area_clear_rank > 0);
}

void ScenarioQuestDetail::SetRewardItem(const RewardInfo& reward) {
    Object* cell = ObjectUtil::AddChild(_itemViewParent.Get(), _itemCell);
    if (!cell) return;
    cell->SetActive(false);
    ShowReward(*cell->Get<Image>(), reward, {cell, [cell] { cell->SetActive(true); }});
}

void ScenarioQuestDetail::OnClickStart() {
    Log::Info("エリアID:{}", _mstQuestAreaId);
    const MstQuestArea* area = Accessor::Load(MstData.mst_quest_area, _mstQuestAreaId);
    if (!area || IsFolding()) return;
    lastPlayed._lastPlayingMapId = area->mst_quest_map_id;
    lastPlayed._lastPlayingAreaId = area->mst_quest_area_id;
    AdvControl::Play(AdvType::Quest, {area->mst_adv_id});
}

void ScenarioQuestDetail::OnClickClose() {
    Fold({this, [this] { object().Destroy(); }});
}
