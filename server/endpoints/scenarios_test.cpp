#include "game/api/endpoints/scenarios.h"

#include "server/game_server_fixture.h"

namespace {

using Ids = std::vector<int>;

class ScenariosTest : public GameServerTest {
  protected:
    static constexpr int lastArea = 11, lastPart = 2;

    void SetUp() override {
        GameServerTest::SetUp();
        player.emplace(NewPlayer());
    }
    Player& Account() { return *accounts->FindByLogin(player->login); }
    void ClearUpTo(int last) {
        for (int id = std::ssize(Account().areas) + 1; id <= last; id++) {
            Player::Area& area = Account().areas.emplace_back();
            area.mst_quest_area_id = id;
            area.rank = 1;
        }
    }
    int Read(int id) {
        APIAdvEnd end;
        end.adv_id = id;
        return player->Ask(end).error.code;
    }
    Ids Archive() {
        const ResponseAdvList reply = player->Ask(APIAdvList());
        Ids ids;
        for (const auto& list :
             {reply.quest_adv_list, reply.event_adv_list, reply.card_adv_list, reply.chara_adv_list})
            for (const TrnAdvData& entry : list) ids.push_back(entry.mst_adv_id);
        return ids;
    }

    std::optional<TestPlayer> player;
};

TEST_F(ScenariosTest, TheArchiveGivesNothingAwayBeforeItsTime) {
    EXPECT_EQ(Archive(), (Ids{1, 101}));
    ClearUpTo(lastArea - 1);
    EXPECT_EQ(Archive(), (Ids{1, 3, 101}));
    EXPECT_EQ(Read(lastPart), 0);
    Account().album.push_back(603);  // a card that was owned once
    for (const auto [character, points] : {std::pair{1, 99}, {2, 100}}) {
        Player::Bond& bond = Account().bonds.emplace_back();
        bond.mst_character_id = character;
        bond.point = points;
    }
    EXPECT_EQ(Archive(), (Ids{1, 3, 2, 101, 206, 402}));
}

TEST_F(ScenariosTest, ReadingClearsAReachedAreaAndRewardsOnce) {
    const size_t presents = Account().presents.size();
    EXPECT_EQ(Read(lastPart), Error::COMMON_PARAMETER_INVALID);
    EXPECT_EQ(Read(77777), Error::COMMON_MST_NOT_FOUND);
    ClearUpTo(lastArea - 1);
    EXPECT_EQ(Read(lastPart), 0);
    EXPECT_EQ(Read(lastPart), 0);
    Open();
    EXPECT_EQ(Account().Rank(lastArea), 3);
    EXPECT_EQ(Account().presents.size(), presents + 1);
}

}  // namespace
