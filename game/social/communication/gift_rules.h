// What gifts come to: hearts, how many are worth giving, and how a character takes them.
#pragma once

#include "game/data/user/items.h"

struct GiftRules {
    static constexpr int pointsOfAHeart = 100, mostHearts = 3;
    static constexpr int mostPoints = mostHearts * pointsOfAHeart;
    static constexpr int ownWarden = 1;  // the one character who takes no gifts

    struct Reaction {
        bool isLevelUp;
        int face;
        int firstVoice, lastVoice;  // one of them is drawn
    };

    static int Hearts(int point);
    static std::string HeartSprite(int point);
    static int WithinHeart(int point);  // 0 to 99; at the maximum the last heart stays full
    // The last one may pass the maximum.
    static int UsableCount(const TrnItemData& item, int point);
    static Reaction ReactionTo(int charaId, int oldPoint, int newPoint);
};
