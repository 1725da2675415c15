// The friend screen's line to the server. It keeps the newest reply of each of the four lists; a request that fails
// changes none and does not complete.
#pragma once

#include "game/api/endpoints/friends.h"
#include "game/social/friend_action.h"

class FriendApiControl : public Component {
    FIELDS(FriendApiControl, Component, )

    Callback<> _completeAction;  // after each change of a relation, also one that a refusal tells of

    ResponseFriendList FriendList, RequestList, PendingList;  // the first with the cheers and pickups since
    ResponseFriendSearch SearchList;

    void ConnectFriendList(Callback<> onComplete);
    void ConnectRequestList(Callback<> onComplete);
    void ConnectPendingList(Callback<> onComplete);
    void ConnectFriendSearch(int userId, Callback<> onComplete);
    void ConnectFriendCheer(const std::vector<int>& userIds, Callback<> onComplete);
    void ConnectGetAp(Callback<int> onComplete);  // with the AP that still waits
    void ExecuteApi(const FriendAction& action, Callback<FriendAction> onComplete);

  private:
    void OnFailure(const Error& error);
    template <class Api>
    void Fetch(const Api& request, typename Api::Reply& kept, Callback<> onComplete);
};
