// A card's name, its four stats and how far it has grown: the template "Common/Parts/Cards/CardStats".
#pragma once

#include "engine/ui/text.h"
#include "game/parts/cards/card_texts.h"

class CardStatsPanel : public Component {
    FIELDS(CardStatsPanel, Component,
        (Ref<Text>, _cardName)
        (Ref<Text>, _level)
        (Ref<Text>, _evolution)
        (Ref<Text>, _limitBreak)
        (Ref<Text>, _ability)
        (std::vector<Ref<Text>>, _stats))

    void Show(const CardTexts& texts);
};
