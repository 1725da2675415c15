// The last question before a quest: with which team, and with whose help? It only tells the choice; AP and the request are
// its caller's.
#pragma once

#include "game/parts/team_pager.h"
#include "game/quest/start/friend_select_scroll_control.h"

class FriendSelectDialog : public DialogContents {
  public:
    using ButtonType = DialogFrame::ButtonType;
    FIELDS(FriendSelectDialog, DialogContents,
        (Ref<TeamPager>, _teamPager)
        (Ref<FriendSelectScrollControl>, _friendSelectScrollControl))

    // `positive` gets the supporter, to be read at once and none when nobody is on offer, and the team's number from 1.
    static FriendSelectDialog* CreateTwoButton(std::string title, DeckRows decks, Supporters supporters,
                                               Callback<FriendSelectCharacterCell*, int> positive,
                                               Callback<> negative = {},
                                               ButtonType positiveButton = ButtonType::Start,
                                               ButtonType negativeButton = ButtonType::Cancel);
};
