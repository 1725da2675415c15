// A team while one of its slots is edited on the card-setting screen: the rows as they were saved, and as they will be.
#pragma once

#include <map>

#include "game/api/endpoints/decks.h"
#include "game/parts/team/team_member.h"

namespace TeamFormartion {

struct TeamData : SlotChoice {
    int _deckId = 0;  // the number of its slot; 0: not placed

    // The card leaves whichever frame held it, and no other card moves. Frames count from 1; the card 0 empties one.
    void setSceneCardId(int frame, int sceneCardId);
};

class TeamDraft {
  public:
    TeamDraft(std::span<const TrnDeckData> saved = {}, int setNo = 1);

    TeamData& Slot();  // an empty slot has a row too
    // Another character changes places with the one who was saved in the slot; earlier picks are forgotten,
    // but not the scene cards that each character was given.
    void SetSelectedCard(const Card& unit, std::span<const Card> owned);
    int CheckEquipmentedCharacter(const Card& card) const;  // who holds it outside the slot; 0: nobody
    std::vector<APIDeckFormation::DeckData> Rows() const;   // of those who are placed, or were

  private:
    void InitializeTeamData();
    TeamData& GetTeamData(int charaId);

    int _no;
    std::vector<TeamData> _teamDataList, _referenceTeamDataList;
    std::map<int, std::array<int, sceneFrames>> givenScenes_;  // by character, as it left the slot
};

}  // namespace TeamFormartion
