// Lets the player choose how a list of players is ordered. Only the positive button hands the choice over.
#pragma once

#include "game/social/friends/friend_order.h"
#include "game/ui/dialog/dialog_frame.h"
#include "game/ui/dialog/order_dialog.h"

class FriendChangeOrderDialog : public OrderDialog {
    FIELDS(FriendChangeOrderDialog, OrderDialog, )

    using ButtonType = DialogFrame::ButtonType;

    // Those who are `friended` already have no day of request to be ordered by.
    static FriendChangeOrderDialog* CreateTwoButton(std::string title,
                                                    const FriendChangeOrderData& changeOrder, bool friended,
                                                    Callback<FriendChangeOrderData> positive,
                                                    Callback<> negative = {},
                                                    ButtonType positiveButton = ButtonType::OK,
                                                    ButtonType negativeButton = ButtonType::Cancel);
};
