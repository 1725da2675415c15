#include "game/parts/team/team_member.h"

#include <algorithm>

int SlotChoice::FrameOf(const Card& card) const {
    if (card.id == 0) return 0;
    if (card.IsUnit()) return card.id == _tovCardId ? 1 : 0;
    const auto frame = std::ranges::find(_sceneCardIdList, card.id);
    return frame == _sceneCardIdList.end() ? 0 : frame - _sceneCardIdList.begin() + 1;
}

void SlotChoice::ToggleSceneCard(int userSceneCardId) {
    auto& frames = _sceneCardIdList;
    if (const auto held = std::ranges::find(frames, userSceneCardId); held != frames.end())
        *std::shift_left(held, frames.end(), 1) = 0;
    else
        *std::find(frames.begin(), frames.end() - 1, 0) = userSceneCardId;
}

TeamMember TeamMember::Of(const SlotChoice& choice, std::span<const Card> owned, int communicationPoint) {
    TeamMember member{.charaId = choice._charaId, .communicationPoint = communicationPoint};
    for (const Card& card : owned)
        if (const int frame = choice.FrameOf(card))
            (card.IsUnit() ? member.unit : member.scenes[frame - 1]) = card;
    return member;
}

CardStats TeamMember::Stats(bool withBonus) const {
    const auto which = withBonus ? &Card::boostedStats : &Card::stats;
    CardStats sums = unit.*which;
    for (const Card& scene : scenes) std::ranges::transform(sums, scene.*which, sums.begin(), std::plus());
    return sums;
}
