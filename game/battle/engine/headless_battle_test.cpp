#include "game/battle/engine/headless_battle.h"

#include <gtest/gtest.h>

#include "game/battle/engine/battle_example.h"
#include "game/battle/engine/battle_field.h"

namespace battle {
namespace {

class HeadlessBattleTest : public testing::Test {
  protected:
    QuietLog quiet;
    BattleExample example;
};

TEST_F(HeadlessBattleTest, WinsThreeWavesAndCollectsWhatFellEnemiesDrop) {
    example.SetUp();
    HeadlessBattle battle({});
    const auto outcome = battle.Run(BattleRandom(1));
    ASSERT_TRUE(outcome);
    EXPECT_EQ(outcome->result, BattleResult::Win);
    EXPECT_EQ(battle.Infomation().m_WaveCount, 3);
    std::vector<int> drops;
    for (const DropItem& item : battle.Infomation().m_DropItemList) drops.push_back(item.m_ItemID);
    EXPECT_EQ(drops, (std::vector{7, 8, 9}));
}

}  // namespace
}  // namespace battle
