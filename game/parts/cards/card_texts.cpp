#include "game/parts/cards/card_texts.h"

#include <fmt/format.h>

#include "game/data/common_data.h"

namespace {

template <class Write>
CardTexts Written(const Card& card, const CardStats& stats, const CardStats& limits, Write number) {
    if (!card) return {};
    const AbilityText ability = card.Ability();
    CardTexts texts{.CardName = card.name,
                    .CardLevel = number(card.level, card.MaxLevel()),
                    .EvolutionCount = number(card.evolution, CommonData::MAX_CARD_EVOLUTION),
                    .LimitBreakCount = number(card.limitBreaks, CommonData::MAX_CARD_LIMIT_BREAK),
                    .Ability = number(card.abilityLevel, CommonData::MAX_CARD_ABILITY_LEVEL),
                    .AbilityName = ability.name,
                    .AbilityLevel = fmt::format("＋{}", card.abilityLevel),
                    .AbilityDetail = ability.description};
    for (size_t i = 0; i < stats.size(); i++) texts.Stats[i] = number(stats[i], limits[i]);
    return texts;
}

}  // namespace

CardTexts CardTexts::Of(const Card& card) { return Of(card, card.StatsAt(card.level), card.MaxStats()); }

CardTexts CardTexts::Of(const Card& card, const CardStats& stats, const CardStats& limits) {
    return Written(card, stats, limits,
                   [](int value, int limit) { return fmt::format("{}/{}", value, limit); });
}

CardTexts CardTexts::Plain(const Card& card) {
    CardTexts texts = Written(card, card.stats, {}, [](int value, int) { return std::to_string(value); });
    texts.AbilityLevel = texts.AbilityName.empty() ? "" : "+" + texts.Ability;
    return texts;
}
