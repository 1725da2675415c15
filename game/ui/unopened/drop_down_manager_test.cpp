#include "game/ui/unopened/drop_down_manager.h"

#include <gmock/gmock.h>

#include "engine/ui/stage.h"

namespace {

using testing::EndsWith;

TEST(DropDownManager, OnlyTheChosenOptionShowsItsOtherPicture) {
    Stage stage;
    stage.Load(R"({ "name": "Sort", "size": [200, 40], "Image": {}, "DropDownManager": { "list": "List",
        "_normalImageList": ["Option/Sprites/3016_push_off", "Option/Sprites/3016_push_off"],
        "_selectImageList": ["Option/Sprites/3016_push_on", "Option/Sprites/3016_push_on"] }, "children": [
            { "name": "List", "active": false, "anchor": "fillBottom", "pivot": [0.5, 1], "Image": {},
              "VerticalLayout": { "childWidth": "Fill" }, "children": [
                { "name": "Item", "size": [0, 40], "Image": {}, "Button": {}, "children": [
                    { "name": "Item Picture", "anchor": "fill", "Image": {} } ] } ] } ] })");
    const auto picture = [&](const char* item) {
        return stage.Get<Image>(std::string(item) + "/Item Picture").sprite->name;
    };
    stage.Tap("Sort");
    stage.Run(0.5);
    stage.Tap("Item 1");
    stage.Tap("Sort");
    EXPECT_THAT(picture("Item 0"), EndsWith("push_off"));
    EXPECT_THAT(picture("Item 1"), EndsWith("push_on"));
}

}  // namespace
