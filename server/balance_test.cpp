// The demo game's own balance: battles of its quests, fought by the rules with automatic play.
#include <gtest/gtest.h>

#include "game/battle/engine/battle_status_manage.h"
#include "game/battle/engine/fighter/battle_start_data.h"
#include "game/battle/engine/headless_battle.h"
#include "server/endpoints/shared.h"
#include "server/game_server_fixture.h"

namespace {

struct Tally {
    int battles = 0, wins = 0, turns = 0, fallen = 0;
};

Tally Fight(const ResponseQuestStart& quest, int battles) {
    Tally tally;
    for (int i = 0; i < battles; i++) {
        battle::BattleStatusManage::CreateIngameStatus(battle::team::TeamData(quest.user_deck_list),
                                                       battle::team::EnemyTeamData(quest.quest_data));
        const auto outcome = battle::HeadlessBattle({}).Run(battle::BattleRandom(static_cast<uint64_t>(i)));
        tally.battles++;
        if (!outcome) continue;
        tally.wins += outcome->result == battle::BattleResult::Win;
        tally.turns += outcome->turnCount;
        tally.fallen += static_cast<int>(6 - Split(outcome->alivePlayers, '|').size());
    }
    return tally;
}

class BalanceTest : public GameServerTest {
  protected:
    void SetUp() override {
        GameServerTest::SetUp();
        static_cast<MasterTables&>(MstData) = TheDesign();
        Log::enabled = false;
    }
    void TearDown() override { Log::enabled = true; }

    // Spends all energy on the cards in the first deck, a little on each.
    void StrengthenAll(TestPlayer& player) {
        Player& state = *accounts->FindByLogin(player.login);
        const int share = state.energy / 5;
        for (int i = 0; i < 5; i++) Strengthen(TheDesign(), state.tov_cards[i], share);
        state.energy = 0;
        ASSERT_TRUE(accounts->Save(state));
    }
};

TEST_F(BalanceTest, ANewPlayerCanFollowTheStory) {
    TestPlayer player = NewPlayer();
    for (const MstQuestArea& area : TheDesign().mst_quest_area) {
        StrengthenAll(player);
        accounts->FindByLogin(player.login)->ap = 100;
        const ResponseQuestStart quest = Start(player, area.mst_quest_area_id);
        ASSERT_EQ(quest.error.message, "");
        const Tally tally = Fight(quest, 40);
        const float wins = 100.f * tally.wins / tally.battles, turns = 1.f * tally.turns / tally.battles;
        // What one reads when changing the tables: ./test -R Balance -V
        fmt::print("{} {}: level {}, {:.0f}% won, {:.1f} turns, {:.1f} fallen\n", area.section, area.title,
                   quest.user_deck_list[0].tov_card_data[0].level, wins, turns,
                   1.f * tally.fallen / tally.battles);
        EXPECT_GT(wins, 85) << area.title;
        EXPECT_GT(turns, 8) << area.title;
        EXPECT_LT(turns, 32) << area.title;
        ASSERT_EQ(Finish(player, area.mst_quest_area_id, true).error.message, "");
    }
}

}  // namespace
