#include "game/tools/viewer/auto_scene_info.h"

#include <gtest/gtest.h>

namespace battle {
namespace {

TEST(AutoSceneInfoTest, IdsBecomeNumbersAndPaths) {
    const struct {
        CharacterPaths who;
        int main, sub;
        bool isError;
        const char *model, *stored, *effects;
    } cases[] = {
        {{"12", 1}, 12, 0, false, "Chara/12/anm01", "Chara/12/12_anm01", "Chara/ch0012"},
        {{"0999", 123}, 999, 0, false, "Chara/0999/anm123", "Chara/0999/0999_anm123", "Chara/ch0999"},
        {{"1000_2", -1}, 1000, 2, false, "Enemy/1000_2/anm-01", "Enemy/1000_2/1000_2_anm-01", "Enemy/ch1000"},
        {{"0000", 2}, 0, 0, false, "Movie/0000/anm02", "Movie/0000/anm02", "Movie/ch0000"},
        {{"", 0}, 0, 0, true, "Movie//anm00", "Movie//anm00", "Movie/ch0000"},
        {{"abc", 0}, 0, 0, true, "Movie/abc/anm00", "Movie/abc/anm00", "Movie/ch0000"},
        {{"_5", 0}, 0, 5, true, "Movie/_5/anm00", "Movie/_5/anm00", "Movie/ch0000"},
    };
    for (const auto& [who, main, sub, isError, model, stored, effects] : cases) {
        SCOPED_TRACE(who.id);
        EXPECT_EQ(std::tuple(who.MainID(), who.SubID(), who.IsErrorID()), std::tuple(main, sub, isError));
        EXPECT_EQ(who.SceneModelPath(), std::string("Character/") + model);
        EXPECT_EQ(who.Stored(who.SceneModelPath()), std::string("Character/") + stored);
        EXPECT_EQ(who.EffectListPath(), std::string("EffectInfo/Characters/") + effects);
    }
}

}  // namespace
}  // namespace battle
