// Owned items, and things that are given.
#pragma once

#include "game/data/master/items.h"

struct RewardInfo : Record {
    FIELDS(RewardInfo, Record,
        (RewardType, present_type)
        (int, present_id)
        (int, value))  // how many
};

struct TrnItemData : Record {
    FIELDS(TrnItemData, Record,
        (int, mst_item_id)
        (int, have_count)
        (int, user_item_id)
        (int, value))  // AP that one restores, or bond points that one gives
};
