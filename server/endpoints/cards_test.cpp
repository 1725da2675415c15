#include "game/api/endpoints/cards.h"

#include "server/game_server_fixture.h"

namespace {

class AlbumTest : public GameServerTest {
  protected:
    static constexpr int page = 1301, secondStage = 1302;

    void Give(int unitCard) {
        Player& state = Account(player);
        state.Give(TheDesign(), RewardOf(static_cast<int>(RewardType::TovCard), unitCard, 1));
        ASSERT_TRUE(accounts->Save(state) && accounts->Commit());
    }
    void LookAt(int mstCardId) {
        APINewDelete seen;
        seen.mst_card_id = mstCardId;
        ASSERT_EQ(player.Ask(seen).error.code, 0);
    }
    bool IsNew(int mstCardId = page) {
        const auto records = player.Ask<APIAlbumList>().GetTrnTovCardDictionary();
        return records.at(mstCardId).new_flg == 1;
    }
    int NewPages() { return player.Ask<APICharacterTop>().new_album_count; }

    TestPlayer player = Stranger();
};

TEST_F(AlbumTest, APageIsNewWithEachStageThatIsOwnedForTheFirstTimeUntilItWasLookedAt) {
    player = NewPlayer();
    const int others = NewPages();
    for (const int card : {page, secondStage}) {
        Give(card);
        EXPECT_TRUE(IsNew()) << card;
        EXPECT_EQ(NewPages(), others + 1);
        LookAt(page);
        Give(card);
        EXPECT_FALSE(IsNew()) << "another copy of " << card;
        EXPECT_EQ(NewPages(), others);
        EXPECT_EQ(Account(player).tov_cards.back().new_flg, 1) << "the copy itself is";
    }
}

TEST_F(AlbumTest, AnAccountWithoutMarksOnItsPagesHasThemWhereNoCardWasOpened) {
    player = NewPlayer();
    const int firstOfTheTeam = Account(player).tov_cards.front().mst_tov_card_id;
    for (const bool hasOpenedOne : {false, true}) {
        Give(page);
        Sql("UPDATE player SET state = json_remove(state, '$.new_pages')");
        Open();
        EXPECT_EQ(IsNew(), !hasOpenedOne);
        EXPECT_FALSE(IsNew(firstOfTheTeam));
        LookAt(page);
        EXPECT_FALSE(IsNew());
    }
}

}  // namespace
