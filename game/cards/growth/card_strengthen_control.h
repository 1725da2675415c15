// The scene "CardStrengthen": energy raises a card by as many levels as the player chooses.
#pragma once

#include "game/cards/growth/growth_control.h"
#include "game/parts/count_slider.h"

class CardStrengthenControl : public GrowthControl {
    FIELDS(CardStrengthenControl, GrowthControl,
        (Ref<GrowthTable>, _cardState)
        (Ref<CountSlider>, _slider))
    ACTIONS(CardStrengthenControl, OnSliderValueChanged, strengthenButtonClick, cardSelectButtonClick)

    CardStrengthenControl() : GrowthControl(cardHandOver.strengthen) {}

    void Start() override;
    void OnSliderValueChanged();
    void strengthenButtonClick();
    void cardSelectButtonClick() { ChangeCard(); }

  private:
    void ShowCard(ResponseCardList&) override { SetCurrentCardStatus(); }
    APICardReinforce MakeOrder() const;
    void SetCurrentCardStatus();
    void ConnectCardStrengthen();
    void OnCompleteStrengthen();

    int wantedLevel_ = 0, _useEnergy = 0;
};
