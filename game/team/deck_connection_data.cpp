#include "game/team/deck_connection_data.h"

#include <algorithm>

std::span<const TrnDeckData> DeckConnectionData::Rows(int deckId) {
    const auto team = _deckListResponse.TrnDeckDataDict.find(deckId);
    if (team == _deckListResponse.TrnDeckDataDict.end()) return {};
    return team->second;
}

const TrnDeckData* DeckConnectionData::GetDeckData(int deckId, int setNo) {
    const auto rows = Rows(deckId);
    const auto row = std::ranges::find(rows, setNo, &TrnDeckData::set_no);
    return row == rows.end() ? nullptr : &*row;
}

std::map<int, TrnDeckData> DeckConnectionData::GetReleasedCharacterIdList(int deckId) {
    std::map<int, TrnDeckData> released;
    for (const TrnDeckData& row : Rows(deckId)) released.emplace(row.mst_character_id, row);
    return released;
}

bool DeckConnectionData::IsAllEmpty() {
    int placed = 0;
    for (const auto& [deckId, rows] : _deckListResponse.TrnDeckDataDict)
        placed += std::ranges::count_if(rows, &TrnDeckData::set_no);
    return placed < 2;
}
