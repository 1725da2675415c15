#include "game/api/endpoints/events.h"

#include "server/game_server_fixture.h"

namespace {

TEST_F(GameServerTest, AnEventPaysOnlyForTheQuestThatWasStarted) {
    TestPlayer player = NewPlayer();
    const ResponseQuestEventList events = player.Ask<APIQuestEventList>();
    ASSERT_FALSE(events.event_difficulty_quest_list.empty());
    const auto& easy = events.event_difficulty_quest_list.front();
    EXPECT_FALSE(easy.enemy_list.empty());

    APIEventDifficultyQuestStart start;
    start.mst_event_difficulty_quest_id = easy.mst_event_difficulty_quest_id;
    start.difficulty = easy.difficulty;
    start.support_trn_user_id = events.support_user_list.front().trn_user_id;
    start.deck_id = 1;
    EXPECT_EQ(player.Ask(start).quest_data.wave_data.size(), 3u);

    APIEventDifficultyQuestResult result;
    result.mst_event_difficulty_quest_id = easy.mst_event_difficulty_quest_id;
    result.difficulty = easy.difficulty + 1;
    result.result = 1;
    EXPECT_EQ(player.Ask(result).error.code, Error::COMMON_PARAMETER_INVALID);
    EXPECT_EQ(Finish(player, 1, true).error.code, Error::COMMON_PARAMETER_INVALID);
    result.difficulty = easy.difficulty;
    EXPECT_EQ(player.Ask(result).exp, easy.exp);
    EXPECT_EQ(player.Ask(result).error.code, Error::COMMON_PARAMETER_INVALID);
}

}  // namespace
