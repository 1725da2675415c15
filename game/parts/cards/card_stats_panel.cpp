#include "game/parts/cards/card_stats_panel.h"

#include "game/ui/frame/character_ticker_control.h"

void CardStatsPanel::Show(const CardTexts& texts) {
    CharacterTickerControl::Show(*_cardName, texts.CardName);
    _level->text = texts.CardLevel;
    _evolution->text = texts.EvolutionCount;
    _limitBreak->text = texts.LimitBreakCount;
    _ability->text = texts.Ability;
    for (size_t i = 0; i < _stats.size() && i < texts.Stats.size(); i++) _stats[i]->text = texts.Stats[i];
}
