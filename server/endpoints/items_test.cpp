#include "server/endpoints/items.h"

#include <cmath>

#include "engine/base/random.h"
#include "server/game_server_fixture.h"

TEST(Draws, FollowTheirTableOfWeights) {
    constexpr int draws = 100'000, table = 1;
    Random::Shared() = Random(7);
    std::map<const MstGachaWeight*, int> drawn;
    for (int i = 0; i < draws; i++) drawn[DrawPrize(TheDesign(), table)]++;

    double all = 0;
    for (const MstGachaWeight& row : TheDesign().mst_gacha_weight)
        if (row.mst_gacha_weight_id == table) all += row.weight;
    for (const MstGachaWeight& row : TheDesign().mst_gacha_weight) {
        const double expected = row.mst_gacha_weight_id == table ? draws * row.weight / all : 0;
        EXPECT_NEAR(drawn[&row], expected, 4 * std::sqrt(expected)) << row.prize_id;
    }
}
