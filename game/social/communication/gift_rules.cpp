#include "game/social/communication/gift_rules.h"

#include <fmt/format.h>

#include <algorithm>

namespace {

constexpr int smile = 2, beaming = 5;
constexpr int neverBeams = 10;  // a character
constexpr GiftRules::Reaction thanksByHearts[] = {
    {false, smile, 55, 55}, {false, smile, 56, 57}, {false, smile, 58, 59}};

}  // namespace

int GiftRules::Hearts(int point) { return std::clamp(point / pointsOfAHeart, 0, mostHearts); }

std::string GiftRules::HeartSprite(int point) {
    return fmt::format("Deck/Sprites/1220_com_heart_{:02}", Hearts(point));
}

int GiftRules::WithinHeart(int point) {
    return point >= mostPoints ? pointsOfAHeart : std::max(point, 0) % pointsOfAHeart;
}

int GiftRules::UsableCount(const TrnItemData& item, int point) {
    const int missing = mostPoints - std::clamp(point, 0, mostPoints);
    const int needed = item.value < 1 ? item.have_count : missing / item.value + (missing % item.value != 0);
    return std::max(0, std::min(needed, item.have_count));
}

GiftRules::Reaction GiftRules::ReactionTo(int charaId, int oldPoint, int newPoint) {
    const int hearts = Hearts(oldPoint);
    if (hearts < mostHearts && Hearts(newPoint) <= hearts) return thanksByHearts[hearts];
    return {true, charaId == neverBeams ? smile : beaming, 60, 62};
}
