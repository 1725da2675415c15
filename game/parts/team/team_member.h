// Who stands in one slot of a team, or in the support's: as ids for editing and saving, and as cards for showing.
#pragma once

#include <array>
#include <span>

#include "game/data/card/card.h"
#include "game/data/user/affection.h"
#include "game/data/user/decks.h"

// A character with the player's ids of its cards; 0 is none.
struct SlotChoice {
    // From and into any record of the wire that describes a slot.
    static SlotChoice Of(const auto& row) {
        return {row.mst_character_id,
                row.user_tov_card_id,
                {row.user_scene_card_id_1, row.user_scene_card_id_2, row.user_scene_card_id_3}};
    }
    void WriteTo(auto& row) const {
        row.mst_character_id = _charaId;
        row.user_tov_card_id = _tovCardId;
        row.user_scene_card_id_1 = _sceneCardIdList[0];
        row.user_scene_card_id_2 = _sceneCardIdList[1];
        row.user_scene_card_id_3 = _sceneCardIdList[2];
    }

    int FrameOf(const Card& card) const;  // from 1, and 1 for its unit card; 0: not in this slot
    // Takes a card out, and the later ones move up; or puts it into the first free frame, or else into the last.
    void ToggleSceneCard(int userSceneCardId);

    bool operator==(const SlotChoice&) const = default;

    int _charaId = 0;
    int _tovCardId = 0;
    std::array<int, sceneFrames> _sceneCardIdList{};
};

struct TeamMember {
    // An id that is not among the owned cards is no card.
    static TeamMember Of(const SlotChoice& choice, std::span<const Card> owned, int communicationPoint = 0);

    bool HasBonus() const { return communicationPoint >= Affection::pointsOfAHeart; }
    CardStats Stats(bool withBonus) const;  // of all its cards together

    int charaId = 0;
    Card unit;
    std::array<Card, sceneFrames> scenes;
    int communicationPoint = 0;
};
