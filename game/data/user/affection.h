// What a character's points from gifts come to: a heart for each hundred. For the screens and the server alike.
#pragma once

#include <fmt/format.h>

#include <algorithm>
#include <string>

struct Affection {
    static constexpr int pointsOfAHeart = 100, mostHearts = 3;
    static constexpr int mostPoints = mostHearts * pointsOfAHeart;
    static constexpr int ownWarden = 1;  // the one character who takes no gifts

    static int Hearts(int point) { return std::clamp(point / pointsOfAHeart, 0, mostHearts); }
    static std::string HeartSprite(int point) {
        return fmt::format("Deck/Sprites/1220_com_heart_{:02}", Hearts(point));
    }
    // 0 to 99; at the maximum the last heart stays full.
    static int WithinHeart(int point) {
        return point >= mostPoints ? pointsOfAHeart : std::max(point, 0) % pointsOfAHeart;
    }
    static float Fill(int point) { return static_cast<float>(WithinHeart(point)) / pointsOfAHeart; }
};
