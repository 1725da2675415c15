#include "game/quest/recommended_level.h"

#include <fmt/format.h>

#include <algorithm>

#include "game/data/master/master_tables.h"

bool WantsLimitBreaks(int recommendedLevel) {
    return std::ranges::all_of(MstData.mst_tov_card, [recommendedLevel](const MstTovCard& card) {
        return card.max_level <= recommendedLevel;
    });
}

std::string RecommendedLevelText(int recommendedLevel) {
    return fmt::format("推奨Lv.{}{}", recommendedLevel,
                       WantsLimitBreaks(recommendedLevel) ? "＋限界突破" : "");
}
