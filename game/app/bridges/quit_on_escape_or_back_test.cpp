#include <gtest/gtest.h>

#include "engine/ui/stage.h"

TEST(QuitOnEscapeOrBack, SparesAPlayerWhoOnlyStopsTyping) {
    Stage stage;
    stage.Load(R"({ "name": "Screen", "QuitOnEscapeOrBack": {}, "children": [
        { "template": "Common/Prefabs/Manager/Dialog/Contents/EditContents", "size": [600, 300] } ] })");
    stage.Tap("Field");
    stage.Type("ソラ");
    stage.Hit(Key::Escape);
    EXPECT_FALSE(stage.game.quit);
    stage.Hit(Key::Back);
    EXPECT_TRUE(stage.game.quit);
}
