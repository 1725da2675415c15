// What a screen leaves for the one that it opens, so that neither includes the other.
#pragma once

struct HandOver {
    static inline int _deckFocusIndex = 0;  // for "Deck": the team to show first, from 0
    static inline int _selectedUserId = 0;  // for "OtherProfile": whose it is
    static inline int _selectCharaId = 0;   // for "Communication", and from there back to "Driver": who is visited
};
