#include "game/ui/object_util.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/ui/stage.h"
#include "game/ui/build_texture.h"
#include "game/ui/name_tables.h"

namespace {

TEST(ObjectUtilTest, ChildrenStandWhereTheyAreTold) {
    Stage stage;
    Object* original = &stage.Load(R"({ "name": "Cell", "pos": [50, 50], "scale": 3, "layer": 2, "children": [
        { "name": "Icon", "layer": 3 } ] })");
    Object* parent = Object::Create("Parent");
    parent->layer = LayerName::NumberOf("UI");
    Object* child = ObjectUtil::AddChild(parent, Prefab(original), {1, 2, 0});
    EXPECT_EQ(child->Position(), (Vec3{1, 2, 0}));
    EXPECT_EQ(child->Scale(), (Vec3{1, 1, 1}));
    EXPECT_EQ(child->layer, 5);
    EXPECT_EQ(child->Find("Icon")->layer, 3);
    EXPECT_EQ(ObjectUtil::AddChild(nullptr, Prefab(original))->layer, 2);
    EXPECT_EQ(ObjectUtil::AddChild(parent, Prefab()), nullptr);
    EXPECT_EQ(LayerName::NumberOf("SpriteAnimView100"), 31);
}

TEST(BuildTextureTest, SoftensEdgesAndKeepsTheInside) {
    auto square = std::make_shared<Picture>(20, 20);
    std::ranges::fill(square->pixels, 255);
    const auto blurred = BuildTexture::CreateBlurTexture(square, 1, true);
    EXPECT_EQ(blurred->At(10, 10)[3], 255);
    EXPECT_NEAR(blurred->At(0, 10)[3], 255 * 0.7f, 2);
    EXPECT_NEAR(blurred->At(0, 0)[3], 255 * 0.49f, 2);
    EXPECT_EQ(BuildTexture::CreateBlurTexture(square, 5, true), blurred);
    BuildTexture::Release();
}

}  // namespace
