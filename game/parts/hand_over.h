// What a screen leaves for the one that it opens, so that neither includes the other.
#pragma once

#include "game/data/per_login.h"

struct HandOver {
    // For "Deck", which takes it: the team to show first, from 0.
    static inline auto& _deckFocusIndex = PerLogin<int>();
    // For "OtherProfile": whose it is.
    static inline auto& _selectedUserId = PerLogin<int>();
    // For "Communication", and from there back to "Driver": who is visited.
    static inline auto& _selectCharaId = PerLogin<int>();
};
