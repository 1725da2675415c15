// The friend screen's line to the server. It keeps the newest reply of each of the four lists; a request that fails
// changes none and does not complete. After an order that fails, the screen refreshes.
#pragma once

#include "game/api/endpoints/friends.h"
#include "game/app/frame/screen.h"
#include "game/parts/friends/friend_action.h"

class FriendApiControl : public Component {
    FIELDS(FriendApiControl, Component, )

    Callback<> _completeAction;  // after each change of a relation

    ResponseFriendList FriendList, RequestList, PendingList;  // the first with the cheers and pickups since
    ResponseFriendSearch SearchList;

    // `goBack` is that of `Screen::Fetch`.
    using GoBack = std::function<void()>;
    void ConnectFriendList(Callback<> onComplete, GoBack goBack);
    void ConnectRequestList(Callback<> onComplete, GoBack goBack);
    void ConnectPendingList(Callback<> onComplete, GoBack goBack);
    void ConnectFriendSearch(int userId, Callback<> onComplete);
    void ConnectFriendCheer(const std::vector<int>& userIds, Callback<> onComplete);
    void ConnectGetAp(Callback<int> onComplete);  // with the AP that still waits
    void ExecuteApi(const FriendAction& action, Callback<FriendAction> onComplete);

  private:
    Screen& TheScreen() const { return *Get<Screen>(); }
};
