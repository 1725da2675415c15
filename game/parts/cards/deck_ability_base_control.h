// The abilities of one place in a team, laid over its picture: that of the unit card, then those of its scene cards.
// The template "Common/Parts/Cards/DeckAbility" fills its parent.
#pragma once

#include <span>

#include "engine/ui/text.h"
#include "game/data/card/card.h"

struct DeckAbilityRow : Record {
    FIELDS(DeckAbilityRow, Record,
        (Ref<Object>, _base)
        (Ref<Text>, _nameText)
        (Ref<Text>, _descriptionText))

    void Show(const Card& card) const;
};

class DeckAbilityBaseControl : public Component {
    FIELDS(DeckAbilityBaseControl, Component,
        (DeckAbilityRow, _tovCardAbility)
        (std::vector<DeckAbilityRow>, _sceneCardAbility)
        (Ref<Object>, _ornament))  // where the texts leave room for it

    // An empty card, or none, has no row.
    void SetAbility(const Card& unit, std::span<const Card> scenes);
    void SetAbilityTovCard(const Card& unit);
    void SetAbilitySceneCard(std::span<const Card> scenes);

  private:
    void Arrange();
    float Arrange(float lineSpacing, bool keepsPhrases);
};
