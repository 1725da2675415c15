// One reward wherever it shows: its picture in a parchment cell, and how many. Its template is "Common/Parts/RewardSlot".
#pragma once

#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/data/user/items.h"

class RewardSlot : public Component {
    FIELDS(RewardSlot, Component,
        (Ref<Image>, _icon)
        (Ref<Text>, _count))

    // Brings a hidden cell in. What the design tables don't know changes nothing.
    void Show(const RewardInfo& reward);
};
