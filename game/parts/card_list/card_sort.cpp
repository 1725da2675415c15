#include "game/parts/card_list/card_sort.h"

#include <algorithm>
#include <numeric>

#include "game/ui/dialog/change_order.h"

namespace {

using SortKey = std::array<int, 4>;

SortKey KeyOf(CardSort::SortType type, const Card& card) {
    using enum CardStatusCalculator::StatusType;
    const bool isOwned = card.id != 0;
    const auto by = [&card](int first) {
        return SortKey{first, card.IsUnit() ? card.characterId : 0, card.mstId, card.id};
    };
    const auto byStat = [&](int stat) { return by(isOwned ? card.stats[stat] : card.params[stat].back()); };
    switch (type) {
        case CardSort::RARE: return by(card.rarity);
        case CardSort::GET: return {card.id};
        case CardSort::CHARA: return by(0);
        case CardSort::LEVEL: return isOwned ? by(card.level) : SortKey{};
        case CardSort::SE: return byStat(HP);
        case CardSort::MOBILITY: return byStat(AGI);
        case CardSort::ATTACK: return byStat(ATK);
        case CardSort::DEFENSE: return byStat(DEF);
        case CardSort::TOTAL:
            return {isOwned ? int(std::accumulate(card.stats.begin(), card.stats.end(), 0u)) : 0};
    }
    return {};
}

bool IsAmong(std::span<const std::string> keys, const ChangeOrder::Table& table, int value) {
    return std::ranges::any_of(table, [&](const auto& row) {
        return row.second == value && std::ranges::find(keys, row.first) != keys.end();
    });
}

}  // namespace

void CardSort::Sort(SortType type, Order order, std::vector<Card>& cards) {
    std::vector<std::pair<SortKey, size_t>> places;
    for (size_t i = 0; i < cards.size(); i++) places.emplace_back(KeyOf(type, cards[i]), i);
    std::ranges::sort(places);
    if (order == DESC) std::ranges::reverse(places);
    std::vector<Card> sorted;
    sorted.reserve(cards.size());
    for (const auto& place : places) sorted.push_back(std::move(cards[place.second]));
    cards = std::move(sorted);
}

bool CardSort::SuitsCharacter(const Card& card, int mstCharacterId) {
    if (mstCharacterId == 0) return true;
    if (card.IsUnit()) return card.characterId == mstCharacterId;
    return std::ranges::find(card.characterIds, mstCharacterId) != card.characterIds.end();
}

bool CardSort::PassesFilter(const Card& card, std::span<const std::string> filterList) {
    return IsAmong(filterList, ChangeOrder::FilterRare, card.rarity) &&
           (!card.IsUnit() || IsAmong(filterList, ChangeOrder::FilterAttribute, card.attribute));
}
