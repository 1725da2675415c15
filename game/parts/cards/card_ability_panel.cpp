#include "game/parts/cards/card_ability_panel.h"

#include "game/ui/frame/character_ticker_control.h"

void CardAbilityPanel::Show(const Card& card, const CardTexts& texts) {
    _abilityBase->sprite = card.IsUnit() ? _abilityBaseTov : _abilityBaseScene;
    _abilityLevel->text = texts.AbilityLevel;
    CharacterTickerControl::Show(*_abilityName, texts.AbilityName);
    _abilityDetail->Show(texts.AbilityDetail.empty() ? _noAbility : texts.AbilityDetail);
}
