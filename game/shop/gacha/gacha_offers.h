// The draws on offer and what the player has to pay them with: the rules of the draw screen, without a picture.
#pragma once

#include <optional>

#include "game/api/endpoints/gacha.h"

struct GachaOffers {
    using Group = std::vector<TrnGachaData>;  // the ways to draw from one gacha; never empty

    std::vector<Group> groups;  // in the order in which the server first names them
    std::vector<TrnItemData> items;

    static GachaOffers Of(const ResponseGachaList& reply);
    static const TrnGachaData* RowOf(const Group& group, int count);
    std::optional<int> IndexOf(int mstGachaId) const;

    void Update(const ResponseGacha& reply);  // replaces rows, and neither adds nor removes any
    std::optional<std::string> Shortage(const TrnGachaData& row) const;  // in words; none when it can be paid
};
