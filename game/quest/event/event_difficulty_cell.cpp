#include "game/quest/event/event_difficulty_cell.h"

#include "game/battle/setup/battle_parameter.h"
#include "game/data/common_data.h"
#include "game/quest/detail/quest_detail_manager.h"
#include "game/quest/room_service.h"
#include "game/ui/dialog/simple_dialog.h"
#include "game/ui/object_util.h"

namespace {
constexpr int mostStars = 100;  // far more than a row has room for; the number is the server's
}  // namespace

void EventDifficultyCell::Set(const EventRow& row, int threshold) {
    row_ = row;
    _threshold = threshold;
    _apText->text = std::to_string(row.ap);
    _titleText->text = "難易度：";
    for (int star = 0; star < std::min(row.difficulty, mostStars); star++) _titleText->text += "★";
}

void EventDifficultyCell::OnClick() {
    if (!row_) return;
    if (const auto* multi = std::get_if<EventRow::Multi>(&row_->data)) return OpenAsHost(*multi);
    if (Object* panel = ObjectUtil::AddChild(_detailViewParent.Get(), _singleQuestDetailPrefab))
        panel->Get<QuestDetailManager>()->setQuestDetail(std::get<EventRow::Single>(row_->data));
}

void EventDifficultyCell::OpenAsHost(const EventRow::Multi& quest) {
    Object* panel = ObjectUtil::AddChild(_detailViewParent.Get(), _multiQuestDetailPrefab);
    if (!panel) return SimpleDialog::CreateOneButton("確認", "この画面は準備中です。")->Show();
    battle::BattleParameter::Instance().m_MultiHost = 1;
    RoomService::setMultiQuestDetail(*panel, quest,
                                     RoomService::MyHostLobbyId(CommonData::_header.TrnUserId(), _threshold));
}
