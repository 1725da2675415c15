#include "game/quest/result/defeat_advice.h"

#include <fmt/format.h>

#include <algorithm>
#include <span>

#include "game/data/master/master_tables.h"

std::string AdviceAfterDefeat(const ResponseQuestResult& result, int recommendedLevel) {
    using Member = ResponseQuestResult::UserDeckInfo;
    const std::span team(result.user_deck_list.data(), static_cast<size_t>(std::max(0, result.DeckSize())));
    const auto isBehind = [recommendedLevel](const Member& member) {
        return member.level < recommendedLevel;
    };
    const auto isFullyGrown = [](const Member& member) {
        const MstTovCard* card = MstData.mst_tov_card.Find(member.mst_tov_card_id);
        return card && member.level >= card->max_level;
    };
    if (std::ranges::none_of(team, isBehind)) return "敵の「弱点」と同じマークの武器が、よく効きます";
    if (std::ranges::any_of(team,
                            [&](const Member& member) { return isBehind(member) && !isFullyGrown(member); }))
        return fmt::format("「強化」で、みんなを推奨Lv.{}に近づけましょう", recommendedLevel);
    return "「進化」させると、レベルの上限が上がります";
}
