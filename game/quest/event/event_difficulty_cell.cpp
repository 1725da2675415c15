#include "game/quest/event/event_difficulty_cell.h"

#include "game/battle/setup/battle_parameter.h"
#include "game/parts/difficulty_stars.h"
#include "game/quest/multi/multi_quest_detail_manager.h"
#include "game/ui/object_util.h"

void EventDifficultyCell::Set(const EventRow& row, int threshold) {
    row_ = row;
    _threshold = threshold;
    _apText->text = std::to_string(row.ap);
    _titleText->text = "難易度：" + DifficultyStars(row.difficulty);
}

void EventDifficultyCell::OnClick() {
    if (!row_) return;
    if (const auto* multi = std::get_if<EventRow::Multi>(&row_->data)) return OpenAsHost(*multi);
    if (Object* panel = ObjectUtil::AddChild(_detailViewParent.Get(), _singleQuestDetailPrefab))
        panel->Get<QuestDetailManager>()->setQuestDetail(std::get<EventRow::Single>(row_->data));
}

void EventDifficultyCell::OpenAsHost(const EventRow::Multi& quest) {
    Object* panel = ObjectUtil::AddChild(_detailViewParent.Get(), _multiQuestDetailPrefab);
    if (!panel) return;
    battle::BattleParameter::Instance().m_MultiHost = 1;
    panel->Get<MultiQuestDetailManager>()->setMultiQuestDetail(quest, RoomNames::MyHostLobbyId(_threshold));
}
