// What a screen leaves for the one that it opens, so that neither includes the other.
#pragma once

struct HandOver {
    static inline int _deckFocusIndex = 0;  // for "Deck", which takes it: the team to show first, from 0
    static inline int _selectedUserId = 0;  // for "OtherProfile": whose it is
    // For "Communication", and from there back to "Driver": who is visited.
    static inline int _selectCharaId = 0;
};
