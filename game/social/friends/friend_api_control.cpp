#include "game/social/friends/friend_api_control.h"

#include "game/api/connection_manager.h"

template <class Api>
void FriendApiControl::Fetch(const Api& request, typename Api::Reply& kept, Callback<> onComplete) {
    ConnectionManager::Request(this, request, {.success = [&kept, onComplete](typename Api::Reply& reply) {
        kept = std::move(reply);
        onComplete();
    }});
}

void FriendApiControl::ConnectFriendList(Callback<> onComplete) {
    Fetch(APIFriendList(), FriendList, std::move(onComplete));
}

void FriendApiControl::ConnectRequestList(Callback<> onComplete) {
    Fetch(APIFriendRequestList(), RequestList, std::move(onComplete));
}

void FriendApiControl::ConnectPendingList(Callback<> onComplete) {
    Fetch(APIFriendPendingList(), PendingList, std::move(onComplete));
}

void FriendApiControl::ConnectFriendSearch(int userId, Callback<> onComplete) {
    APIFriendSearch request;
    request.user_id = userId;
    Fetch(request, SearchList, std::move(onComplete));
}

void FriendApiControl::ConnectFriendCheer(const std::vector<int>& userIds, Callback<> onComplete) {
    APIFriendCheer request;
    for (const int id : userIds) request.cheer_friend_list.emplace_back().user_id = id;
    const auto merge = [this, onComplete](ResponseFriendCheer& reply) {
        FriendList.UpdateFriendList(reply.user_friend_list);
        FriendList.charge_ap = reply.charge_ap;
        onComplete();
    };
    ConnectionManager::Request(
        this, request, {.success = merge, .failure = [this](const Error& error) { OnFailure(error); }});
}

void FriendApiControl::ConnectGetAp(Callback<int> onComplete) {
    const auto take = [this, onComplete](ResponseFriendGetAp& reply) {
        FriendList.charge_ap = reply.charge_ap;
        onComplete(reply.charge_ap);
    };
    ConnectionManager::Request(this, APIFriendGetAp(), {.success = take});
}

void FriendApiControl::ExecuteApi(const FriendAction& action, Callback<FriendAction> onComplete) {
    if (action.type == ApiType::CHEER)
        return ConnectFriendCheer({action.userId}, {this, [action, onComplete] { onComplete(action); }});
    const auto complete = [this, onComplete](const FriendAction& done) {
        onComplete(done);
        if (done.type != ApiType::DETAIL) _completeAction();
    };
    action.Send(this, {this, complete}, {this, [this](const Error& error) { OnFailure(error); }});
}

void FriendApiControl::OnFailure(const Error& error) {
    if (error.code == Error::FRIEND_UPDATE_ERROR_USER_FRIEND) _completeAction();
}
