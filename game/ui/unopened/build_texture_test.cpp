#include "game/ui/unopened/build_texture.h"

#include <gtest/gtest.h>

namespace {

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
