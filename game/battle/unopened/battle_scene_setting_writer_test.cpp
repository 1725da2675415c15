#include "game/battle/unopened/battle_scene_setting_writer.h"

#include <gtest/gtest.h>

namespace battle {

TEST(BattleSceneSettingWriter, ReadsWhatItWrote) {
    BattleSceneSettingWriter written;
    written.AddCharacter("A", -2);
    written.AddAnimeNextLocator("B");
    written.AddAnimeBreakLocator("C");
    const auto read = BattleSceneSettingWriter::LoadJson(written.SaveString());
    ASSERT_TRUE(read);
    EXPECT_EQ(read->chars.at(0).charId, -2);
    EXPECT_EQ(read->animenexts.at(0).anime, -1);
    EXPECT_EQ(read->animebreaks.at(0).anime, -2);
    EXPECT_FALSE(BattleSceneSettingWriter::LoadJson("{"));
}

}  // namespace battle
