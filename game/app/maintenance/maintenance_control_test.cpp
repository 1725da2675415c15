#include "game/app/maintenance/maintenance_control.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "game/api/shell.h"
#include "game/app/scenes/scene_fixture.h"
#include "game/app/scenes/transition_manager.h"
#include "game/app/title/title_view_switcher.h"
#include "game/assets/resource_server_fixture.h"
#include "game/data/common_data.h"

namespace {

TEST(Maintenance, ShowsTheServersMessageAndLeadsToTheTitle) {
    Log::sink = [](Log::Level, std::string_view) {};  // there are no sounds here
    std::string opened;
    Shell::ChangeScene = [&](std::string scene) { opened = scene; };
    Stage stage;
    CommonData::_maintenanceMessage = "15時まで整備中です。";

    Object& scene = LoadRemoteScene(stage, "Maintenance");
    EXPECT_EQ(stage.TextOf("Message"), "15時まで整備中です。");

    stage.Tap("OkButton");
    stage.Step();
    EXPECT_EQ(opened, "Title");
    EXPECT_FALSE(std::exchange(TitleViewSwitcher::_isPlaySplashFlg, true));
    scene.Destroy();
    EXPECT_EQ(CommonData::_maintenanceMessage, "");
    Shell::ChangeScene = nullptr;
    Log::sink = nullptr;
}

// The servers may be looked after before anybody has logged in.
TEST_F(ResourceServerTest, MaintenanceOpensBeforeTheVersionsOfBundlesAreKnown) {
    FindContentInSources();
    answers["scene/maintenance"].body =
        Zip("Maintenance.json", R"({ "name": "Maintenance", "children": [ { "name": "Sign" } ] })");
    TransitionManager::Instance()->LoadScene("Maintenance");
    EXPECT_TRUE(Until([&] { return game.Find("Sign"); }));
    EXPECT_THAT(messages, testing::IsEmpty());
}

}  // namespace
