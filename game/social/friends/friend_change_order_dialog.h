// Lets the player choose how a list of players is ordered. Only OK tells the screen.
#pragma once

#include "game/social/friends/friend_order.h"
#include "game/ui/dialog/order_dialog.h"

class FriendChangeOrderDialog : public OrderDialog {
    FIELDS(FriendChangeOrderDialog, OrderDialog, )

    // Those who are `friended` already have no day of request to be ordered by.
    static FriendChangeOrderDialog* CreateTwoButton(std::string title,
                                                    const FriendChangeOrderData& changeOrder, bool friended,
                                                    Callback<FriendChangeOrderData> positive);
};
