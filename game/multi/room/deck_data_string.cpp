#include "game/multi/room/deck_data_string.h"

#include <fmt/ranges.h>

namespace {

constexpr int slots = 5, cardsInSlot = 4;

struct Slot {
    std::array<int, cardsInSlot> ids{};
    std::array<int, 4> stats{};
    std::array<std::string, cardsInSlot> abilities;

    template <class Owned>
    void Put(size_t place, int mstId, const Owned& card) {
        ids[place] = mstId;
        for (size_t i = 0;
             const std::vector<int>* stat : {&card.hp, &card.attack, &card.defense, &card.agility})
            stats[i++] += stat->empty() ? 0 : stat->front();
        std::vector<int> values;
        for (const AbilityList& effect : card.ability_list) values.push_back(effect.value);
        abilities[place] = fmt::format("{}", fmt::join(values, "|"));
    }
};

std::string SlotText(const TrnDeckData& fighter) {
    Slot slot;
    if (!fighter.tov_card_data.empty()) {
        slot.Put(0, fighter.tov_card_data[0].mst_tov_card_id, fighter.tov_card_data[0]);
        for (size_t place = 1; const TrnSceneCardData& scene : fighter.scene_card_data)
            if (place < cardsInSlot) slot.Put(place++, scene.mst_scene_card_id, scene);
    }
    return fmt::format("{},{},{}", fmt::join(slot.ids, ","), fmt::join(slot.stats, ","),
                       fmt::join(slot.abilities, ","));
}

}  // namespace

std::string DeckDataString(const std::vector<TrnDeckData>& fighters) {
    std::vector<std::string> texts(slots, SlotText({}));
    for (const TrnDeckData& fighter : fighters)
        if (fighter.set_no >= 1 && fighter.set_no <= slots) texts[fighter.set_no - 1] = SlotText(fighter);
    return fmt::format("{}", fmt::join(texts, ":"));
}
