#include "game/parts/cards/deck_ability_base_control.h"

void DeckAbilityRow::Show(const Card& card) const {
    constexpr int defaultAbility = 1;
    const AbilityText ability =
        card ? AbilityUtility::Describe(card.abilityId ? card.abilityId : defaultAbility, card.abilityValues)
             : AbilityText{};
    _nameText->text = ability.name;
    _descriptionText->text = ability.description;
}

void DeckAbilityBaseControl::SetAbility(const Card& unit, std::span<const Card> scenes) {
    SetAbilityTovCard(unit);
    SetAbilitySceneCard(scenes);
}

void DeckAbilityBaseControl::SetAbilitySceneCard(std::span<const Card> scenes) {
    for (size_t i = 0; i < _sceneCardAbility.size(); i++)
        _sceneCardAbility[i].Show(i < scenes.size() ? scenes[i] : Card{});
}
