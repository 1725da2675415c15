// The list in which a player looks for a card, on every screen: unit cards on one tab and scene cards on the other, each
// with its own order and filter, and the strip of characters over both. The screen gives it the cards, and hears of taps
// and marks the cells through the grid. Take the template "Common/Parts/Cards/CardList" in, at least 660 points wide.
#pragma once

#include "game/audio/sound_name.h"
#include "game/data/card/card_hand_over.h"
#include "game/parts/card_list/card_grid.h"
#include "game/parts/card_list/character_filter_menu.h"
#include "game/ui/dialog/change_order_dialog.h"

class CardList : public Component {
    FIELDS(CardList, Component,
        (Ref<CardGrid>, grid)
        (Ref<CharacterFilterMenu>, _characterFilterMenu)
        (Ref<Toggle>, _tovTab)
        (Ref<Toggle>, _cardCategoryToggle)  // the tab of the scene cards
        (Ref<Text>, _orderLabel)
        (Ref<Object>, _filteredMark)
        (Ref<Object>, _nothingFound)
        (Ref<Object>, _emptyRowNote)   // one of these says why, below it
        (Ref<Object>, _characterNote)
        (std::string, tabSound, SoundName::Toggle)
        (bool, offersNoScene))  // the empty card stands before the scene cards
    ACTIONS(CardList, OnClickToggle, OnClickChangeOrder)

    Callback<const Card&, bool&>
        onOffer;               // may say false, to hide a card that the player's choice lets through
    Callback<CardType> onTab;  // another tab is shown, by touch or by ShowTab
    Callback<> onNarrowed;     // a character, an order or a filter was chosen

    void SetCards(std::vector<Card> cards);  // of both kinds
    const std::vector<Card>& Cards() const { return cards_; }
    // From now on the strip has everybody whose unit card is in the list, less those that `onCount` says false for. Until
    // then it is the screen's to fill.
    void OfferCharacters(Callback<const Card&, bool&> onCount = {});
    void Refresh();  // onOffer has something else to say

    CardType Tab() const { return _currentTabState; }
    void ShowTab(CardType tab);
    int CharacterFilter() const { return _characterFilterId; }
    void SetCharacterFilter(int mstCharacterId);  // of both tabs, if need be to nothing; 0: all
    void SortAscending();                         // both tabs, until the player chooses
    // Opens where `shelf` says, and keeps it told. It must last.
    void Browse(CardHandOver::Shelf& shelf);

    void LateUpdate() override;
    void OnClickToggle(bool isScene);
    void OnClickChangeOrder();

  private:
    struct TabState {
        ChangeOrderDialog::ChangeOrderData choice;
        float offset = 0;     // how far it was scrolled when the player left it
        bool isUsual = true;  // he has chosen no order or filter
    };

    TabState& Shown() { return tabs_[int(_currentTabState)]; }
    void FillStrip();
    void FetchOtherTab();
    void Narrowed();

    std::vector<Card> cards_;
    TabState tabs_[2] = {{ChangeOrderDialog::ChangeOrderData(true)},
                         {ChangeOrderDialog::ChangeOrderData(false)}};
    CardType _currentTabState = CardType::TOV;
    int _characterFilterId = 0;
    std::optional<Callback<const Card&, bool&>> onCount_;
    std::vector<int> characters_;  // in the strip that it filled
    CardHandOver::Shelf* shelf_ = nullptr;
    bool hasCards_ = false;
};
