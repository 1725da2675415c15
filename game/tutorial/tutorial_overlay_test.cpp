#include "game/tutorial/tutorial_overlay.h"

#include <gtest/gtest.h>

#include "engine/ui/stage.h"

namespace {

TEST(TutorialOverlayTest, TheArrowStandsBesideItsButtonAndFollowsIt) {
    Stage stage;
    stage.Load(R"({ "name": "Screen", "children": [
        { "name": "Panel", "active": false, "pos": [100, 50], "scale": [1, 0, 1], "children": [
            { "name": "Button", "pos": [0, 100], "size": [200, 80], "Image": {} } ] } ] })");
    stage.Load(R"({ "name": "Overlay", "TutorialOverlay": { "_arrowObject": "Arrow" }, "children": [
        { "name": "Arrow", "active": false, "Image": {} } ] })");
    auto& overlay = stage.Get<TutorialOverlay>("Overlay");
    const auto arrow = [&] {
        stage.Step();
        return stage.PlaceOf("Arrow").Center();
    };

    overlay.Run(TutorialLine("[SetArrow]Panel/Button,top"));
    stage.Step();
    EXPECT_FALSE(stage.IsActive("Arrow")) << "until there is a button";
    stage.Find("Panel").SetActive(true);
    EXPECT_EQ(arrow(), (Vec2{100, 110}));
    EXPECT_TRUE(stage.IsActive("Arrow"));
    stage.Find("Panel").SetScale({1, 0.5f, 1});
    EXPECT_EQ(arrow(), (Vec2{100, 180}));
    stage.Find("Panel").SetScale({1, 1, 1});
    const std::pair<const char*, Vec2> sides[] = {
        {"top", {100, 250}}, {"bottom", {100, 50}}, {"left", {-60, 150}}, {"right", {260, 150}}};
    for (const auto& [side, place] : sides) {
        overlay.Run(TutorialLine(std::string("[SetArrow]Panel/Button,") + side));
        EXPECT_EQ(arrow(), place) << side;
    }
    overlay.Run(TutorialLine("[HideArrow]"));
    stage.Step();
    EXPECT_FALSE(stage.IsActive("Arrow"));
}

}  // namespace
