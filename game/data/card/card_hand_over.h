// What the card and character screens leave for each other, by the screen that reads it. Whoever opens a screen writes
// its values first; they last until the game is left, so an owned card here only says which one is meant (`AskForCard`).
#pragma once

#include "game/data/card/card.h"
#include "game/data/per_login.h"

struct CardHandOver {
    struct Shelf {                   // where the player stood in a list
        int _characterFilterId = 0;  // 0: all
        CardType _currentTabState = CardType::TOV;
        float offset = 0;  // how far it was scrolled
    };
    struct List : Shelf {
        Card::ViewType _currentViewType = Card::ViewType::DEFAULT;
        int _selectCharaId = 0;  // with _selectCardType: where to open, once
        CardType _selectCardType = CardType::TOV;
    };
    struct AlbumDetail {
        Card card;
        bool _isNewFlg = false;
    };

    List list;                               // "CardList"
    Card detail;                             // "CardDetail"
    Card strengthen, evolution, limitBreak;  // the base card of each growth screen
    Shelf album;                             // "Album"
    AlbumDetail albumDetail;                 // "AlbumCardDetail"
};

inline auto& cardHandOver = PerLogin<CardHandOver>();
