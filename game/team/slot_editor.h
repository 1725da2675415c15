// One slot beside the list of the player's cards: a tap on a card puts it in, on the client only. The screens of the teams
// and of the support say which slot it is, and save it. Its template, "Common/Parts/Team/SlotEditor", fills the screen.
#pragma once

#include <map>

#include "game/parts/card_list/card_list.h"
#include "game/parts/team/deck_chara_data.h"

class SlotEditor : public Component {
    FIELDS(SlotEditor, Component,
        (Ref<DeckCharaData>, slot)
        (Ref<CardList>, list)
        (Ref<Object>, _frameTov)  // the two show which part of the slot the list is for
        (Ref<Object>, _frameScene))
    ACTIONS(SlotEditor, DeckTovCardClick, DeckSceneCardClick, ShowAbility)

    // A unit card was tapped: the choice has it and its character, and no scene cards unless this gives it some.
    Callback<SlotChoice&> onPickUnit;
    Callback<> onChanged;                      // by a tap on a card
    Callback<const Card&, CardMarks&> onMark;  // beside the numbers on the slot's own cards

    // The points are those of the bond with each character. The choice stays, less what is gone.
    void Setup(std::vector<Card> owned, std::map<int, int> communicationPoints);

    void Edit(const SlotChoice& choice);
    const SlotChoice& Choice() const { return choice_; }

    void DeckTovCardClick() { list->ShowTab(CardType::TOV); }
    void DeckSceneCardClick();
    void ShowAbility(bool isShown);

  private:
    void OnClickCardIcon(const Card& card);
    bool Offers(const Card& card) const;
    void DropSceneCards();
    void ShowSlot();
    void SetCardFrame();
    void FetchPictures();

    SlotChoice choice_;
    TeamMember member_;  // the cards of the choice
    std::map<int, int> communicationPoints_;
};
