// Owned items, and things that are given.
#pragma once

#include "engine/base/fields.h"

// What a `present_type` says `present_id` is the id of.
enum class RewardType { Unknown, Item, TovCard, SceneCard };

struct RewardInfo : Record {
    FIELDS(RewardInfo, Record,
        (int, present_type)  // RewardType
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
