// The picture of what a quest, a present or a mission gives, by its kind and id. What the design tables don't know
// has none.
#pragma once

#include <span>

#include "engine/scene/callback.h"
#include "engine/ui/image.h"
#include "game/data/user/items.h"

struct RewardPicture {
    // The image is hidden until the picture is there.
    static void Show(Image& image, const RewardInfo& reward, Callback<> shown = {});
    // Behind the "connecting" overlay; afterwards all of them show at once.
    static void PreLoad(std::span<const RewardInfo> rewards, Callback<> done);
};
