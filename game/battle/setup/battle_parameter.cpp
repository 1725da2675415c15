#include "game/battle/setup/battle_parameter.h"

#include "game/data/last_played.h"
#include "game/data/master/master_tables.h"
#include "game/rooms/room_network_manager.h"

namespace battle {

BattleParameter& BattleParameter::Instance() {
    static BattleParameter instance;
    return instance;
}

void BattleParameter::Begin(Mode mode) {
    m_BattleMode = mode;
    m_ResponseQuestStart.reset();
    m_ResponseEventDifficultyQuestStart.reset();
    m_ResponseMultiQuestStart.reset();
}

void BattleParameter::SetQuestStart(ResponseQuestStart reply) {
    Begin(Mode::Normal);
    m_ResponseQuestStart = std::move(reply);
}

void BattleParameter::SetQuestStart(ResponseEventDifficultyQuestStart reply) {
    Begin(Mode::Normal);
    m_ResponseEventDifficultyQuestStart = std::move(reply);
}

void BattleParameter::SetQuestStart(ResponseMultiQuestStart reply) {
    Begin(Mode::Multi);
    m_ResponseMultiQuestStart = std::move(reply);
}

const QuestStartData* BattleParameter::QuestStart() const {
    if (m_BattleMode == Mode::Tutorial) return nullptr;
    if (m_ResponseQuestStart) return &*m_ResponseQuestStart;
    if (m_ResponseEventDifficultyQuestStart) return &*m_ResponseEventDifficultyQuestStart;
    return m_ResponseMultiQuestStart ? &*m_ResponseMultiQuestStart : nullptr;
}

BattleParameter::Place BattleParameter::Scenery() const {
    if (!QuestStart()) return {};
    if (const auto& multi = m_ResponseMultiQuestStart) return {multi->BackgroundName, multi->BgmId};
    if (const auto& event = m_ResponseEventDifficultyQuestStart) return {event->BackgroundName, event->BgmId};
    const MstQuestArea* area = Accessor::Load(MstData.mst_quest_area, m_ResponseQuestStart->MstQuestAreaId);
    return area ? Place{area->background_name, area->mst_bgm_id} : Place{};
}

void BattleParameter::Release() {
    if (const auto& multi = m_ResponseMultiQuestStart)
        lastPlayed.event = {._lastMultiQuestId = multi->MstQuestId,
                            ._lastMultiQuestDifficulty = multi->QuestDifficulty};
    if (RoomNetworkManager* rooms = RoomNetworkManager::Existing()) rooms->Disconnect();
    *this = {};
}

}  // namespace battle
