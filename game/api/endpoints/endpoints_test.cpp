#include <gtest/gtest.h>

#include "engine/base/json.h"
#include "game/api/endpoints/quests.h"

namespace {

TEST(Endpoints, TheSupporterIsNoFighterOfTheDeck) {
    const struct {
        int useSupport;
        int deckSize;
    } cases[] = {{1, 5}, {0, 6}, {2, 6}};
    for (const auto& c : cases) {
        ResponseQuestResult result;
        result.user_deck_list.resize(6);
        result.supporter_data.use_support = c.useSupport;
        EXPECT_EQ(result.DeckSize(), c.deckSize) << c.useSupport;
    }
}

}  // namespace
