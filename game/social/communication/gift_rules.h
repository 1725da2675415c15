// How many gifts are worth giving, and how a character takes them.
#pragma once

#include "game/data/user/affection.h"
#include "game/data/user/items.h"

struct GiftRules {
    struct Reaction {
        bool isLevelUp;
        int face;
        int firstVoice, lastVoice;  // one of them is drawn
    };

    // The last one may pass the maximum.
    static int UsableCount(const TrnItemData& item, int point);
    static Reaction ReactionTo(int charaId, int oldPoint, int newPoint);
};
