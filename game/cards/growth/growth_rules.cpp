#include "game/cards/growth/growth_rules.h"

#include <algorithm>

#include "game/data/common_data.h"
#include "game/data/master/master_tables.h"

namespace {

const MstCardLevel* LevelOf(const Card& card, int level) {
    return MstData.mst_card_level.Find(level, static_cast<int>(card.type), card.rarity);
}

template <class Setting>
void TakePrice(const Setting* setting, EvolutionPlan& plan) {
    const std::vector<int> counts = setting->ItemNumList();
    for (const int id : setting->MstItemIdList())
        plan.items.push_back({id, NumberAt(counts, plan.items.size())});
    plan.coins = setting->mst_item_tov_coin_cost;
}

}  // namespace

int StrengthenPlan::Cost(const Card& card, int level) {
    const MstCardLevel* row = LevelOf(card, level);
    return row ? std::max(0, row->exp - card.exp) : 0;
}

int StrengthenPlan::AffordableLevels(const Card& card, int energy) {
    for (int level = card.MaxLevel(); level > card.level; level--)
        if (LevelOf(card, level) && Cost(card, level) <= energy) return level - card.level;
    return 0;
}

EvolutionPlan EvolutionPlan::Of(const Card& card) {
    EvolutionPlan plan{.evolved = card.NextStage()};
    Card& evolved = plan.evolved;
    if (!evolved) return plan;
    if (card.IsUnit())
        TakePrice(MstData.mst_tov_card_evolution_setting.Find(card.mstId), plan);
    else
        TakePrice(MstData.mst_scene_card_evolution_setting.Find(card.mstId), plan);

    evolved.level = card.level;
    evolved.limitBreaks = card.limitBreaks;
    evolved.stats = evolved.StatsAt(card.level);
    if (card.level > evolved.MaxLevel())
        for (size_t i = 0; i < evolved.stats.size(); i++)
            evolved.stats[i] =
                CardStatusCalculator::CalcMaxParam(evolved.params[i], evolved.MaxLevel(), card.level);
    return plan;
}

// The stages of one card have neighbouring ids.
bool LimitBreakPlan::IsMaterial(const Card& base, const Card& other) {
    return other.type == base.type && other.id != base.id && !other.isProtected && !other.isInDeck &&
           std::abs(other.mstId - base.mstId) < CommonData::MAX_CARD_EVOLUTION;
}

LimitBreakPlan LimitBreakPlan::Of(const Card& base, std::span<const Card> materials) {
    int ability = base.abilityLevel, breaks = base.limitBreaks;
    for (const Card& material : materials) {
        ability += material.abilityLevel + 1;
        breaks += material.limitBreaks + 1;
    }
    LimitBreakPlan plan{.broken = base};
    plan.broken.abilityLevel = std::min(ability, CommonData::MAX_CARD_ABILITY_LEVEL);
    plan.broken.limitBreaks = std::min(breaks, CommonData::MAX_CARD_LIMIT_BREAK);
    for (int level = base.abilityLevel; level < ability; level++)
        if (const auto* step =
                MstData.mst_card_limitbreak.Find(level, static_cast<int>(base.type), base.rarity))
            plan.coins += step->tov_coin;
    return plan;
}

bool LimitBreakPlan::HasRoomFor(const Card& material) const {
    return broken.abilityLevel + material.abilityLevel + 1 <= CommonData::MAX_CARD_ABILITY_LEVEL;
}
