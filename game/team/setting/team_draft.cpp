#include "game/team/setting/team_draft.h"

#include <algorithm>

#include "game/parts/card_list/card_sort.h"

namespace TeamFormartion {

void TeamData::setSceneCardId(int frame, int sceneCardId) {
    if (frame < 1 || frame > sceneFrames) return;
    std::ranges::replace(_sceneCardIdList, sceneCardId, 0);
    _sceneCardIdList[frame - 1] = sceneCardId;
}

TeamDraft::TeamDraft(std::span<const TrnDeckData> saved, int setNo) : _no(setNo) {
    for (const TrnDeckData& row : saved) _referenceTeamDataList.push_back({SlotChoice::Of(row), row.set_no});
    InitializeTeamData();
}

void TeamDraft::InitializeTeamData() {
    _teamDataList = _referenceTeamDataList;
    std::erase_if(_teamDataList, [](const TeamData& row) { return row._deckId == 0; });
}

TeamData& TeamDraft::Slot() {
    const auto row = std::ranges::find(_teamDataList, _no, &TeamData::_deckId);
    return row != _teamDataList.end() ? *row : _teamDataList.emplace_back(SlotChoice(), _no);
}

TeamData& TeamDraft::GetTeamData(int charaId) {
    const auto row = std::ranges::find(_teamDataList, charaId, &TeamData::_charaId);
    if (row != _teamDataList.end()) return *row;
    const auto saved = std::ranges::find(_referenceTeamDataList, charaId, &TeamData::_charaId);
    return _teamDataList.emplace_back(saved != _referenceTeamDataList.end() ? *saved : TeamData{{charaId}});
}

void TeamDraft::SetSelectedCard(const Card& unit, std::span<const Card> owned) {
    if (Slot()._charaId != unit.characterId) {
        givenScenes_[Slot()._charaId] = Slot()._sceneCardIdList;
        InitializeTeamData();
        TeamData& newcomer = GetTeamData(unit.characterId);
        for (TeamData& row : _teamDataList) {
            if (givenScenes_.contains(row._charaId)) row._sceneCardIdList = givenScenes_[row._charaId];
            if (row._deckId == _no) row._deckId = newcomer._deckId;
        }
        newcomer._deckId = _no;
    }
    TeamData& slot = Slot();
    slot._tovCardId = unit.id;
    for (const Card& scene : TeamMember::Of(slot, owned).scenes)
        if (scene && (!CardSort::SuitsCharacter(scene, unit.characterId) || CheckEquipmentedCharacter(scene)))
            slot.setSceneCardId(slot.FrameOf(scene), 0);
}

int TeamDraft::CheckEquipmentedCharacter(const Card& card) const {
    for (const TeamData& row : _teamDataList)
        if (row._deckId != 0 && row._deckId != _no && row.FrameOf(card)) return row._charaId;
    // Those who were saved without a slot keep their scene cards.
    for (const TeamData& row : _referenceTeamDataList)
        if (row._deckId == 0 && !card.IsUnit() && row.FrameOf(card) &&
            !std::ranges::count(_teamDataList, row._charaId, &TeamData::_charaId))
            return row._charaId;
    return 0;
}

std::vector<APIDeckFormation::DeckData> TeamDraft::Rows() const {
    std::vector<APIDeckFormation::DeckData> rows;
    for (const TeamData& row : _teamDataList) {
        row.WriteTo(rows.emplace_back());
        rows.back().set_no = row._deckId;
    }
    return rows;
}

}  // namespace TeamFormartion
