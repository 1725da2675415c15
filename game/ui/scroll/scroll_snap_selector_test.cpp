#include "game/ui/scroll/scroll_snap_selector.h"

#include <gtest/gtest.h>

#include "engine/ui/stage.h"

namespace {

TEST(ScrollSnapSelector, RestsOnTheNearestChildOrTheOneAskedFor) {
    Stage stage;
    stage.Load(R"({ "name": "List", "size": [300, 100], "Image": {}, "ScrollSnapSelector": {},
        "ScrollView": { "horizontal": true, "vertical": false, "content": "Cells" }, "children": [
            { "name": "Cells", "anchor": "left", "pivot": [0, 0.5], "size": [700, 100], "children": [
                { "name": "0" }, { "name": "1" }, { "name": "2" }, { "name": "3" }, { "name": "4" } ] } ] })");
    const auto& view = stage.Get<ScrollView>("List");
    auto& selector = stage.Get<ScrollSnapSelector>("List");
    // Ends a little past child 1, which is at a quarter of the scroll range.
    stage.Drag("List", {-130, 0}, 0.1);
    stage.Run(2);
    EXPECT_EQ(selector.CurrentIndex, 1);
    EXPECT_NEAR(view.NormalizedPosition().x, 0.25f, 1e-4f);
    selector.OnCenter(7);
    stage.Run(2);
    EXPECT_EQ(selector.CurrentIndex, 4);
    EXPECT_NEAR(view.NormalizedPosition().x, 1, 1e-4f);

    for (const char* name : {"1", "2", "3", "4"}) stage.Find(std::string("Cells/") + name).DestroyNow();
    selector.OnCenter(3);  // only one child is left
    stage.Run(2);
    EXPECT_EQ(view.NormalizedPosition().x, 0);
}

}  // namespace
