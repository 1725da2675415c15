#include "game/social/friend_action.h"

#include <map>

#include "game/api/connection_manager.h"
#include "game/api/endpoints/friends.h"
#include "game/social/dialog_constant.h"
#include "game/ui/dialog/simple_dialog.h"

namespace {

using Title = DialogConstant::Title;
using Message = DialogConstant::Message;

struct Words {
    const char *title, *question, *result;
};
const std::map<ApiType, Words> words = {
    {ApiType::REQUEST, {Title::FriendRequest, Message::FriendRequest, Message::FriendRequestResult}},
    {ApiType::REQUEST_DELETE,
     {Title::FriendCancelRequest, Message::FriendCancelRequest, Message::FriendCancelRequestResult}},
    {ApiType::APPROBAL, {Title::FriendApproval, Message::FriendApproval, Message::FriendApprovalResult}},
    {ApiType::APPROBAL_DELETE,
     {Title::FriendCancelApproval, Message::FriendCancelApproval, Message::FriendCancelApprovalResult}},
    {ApiType::CHEER, {Title::Cheer, Message::Cheer, Message::CheerResult}},
    {ApiType::REJECT, {Title::FriendRelease, Message::FriendRelease, Message::FriendReleaseResult}},
};

template <class Api>
void SendFor(int userId, Component* owner, Callback<> succeeded) {
    Api request;
    if constexpr (std::is_same_v<Api, APIFriendCheer>)
        request.cheer_friend_list.emplace_back().user_id = userId;
    else
        request.user_id = userId;
    ConnectionManager::Request(owner, request, {.success = [succeeded](auto&) { succeeded(); }});
}

}  // namespace

void FriendAction::Confirm(Callback<> confirmed) const {
    const Words& said = words.at(type);
    const std::string question = fmt::format(fmt::runtime(said.question), nickname);
    SimpleDialog::CreateTwoButton(said.title, question, std::move(confirmed))->Show();
}

void FriendAction::Send(Component* owner, Callback<> succeeded) const {
    switch (type) {
        case ApiType::REQUEST: return SendFor<APIFriendRequest>(userId, owner, succeeded);
        case ApiType::REQUEST_DELETE: return SendFor<APIFriendRequestDelete>(userId, owner, succeeded);
        case ApiType::APPROBAL: return SendFor<APIFriendApproval>(userId, owner, succeeded);
        case ApiType::APPROBAL_DELETE: return SendFor<APIFriendPendingDelete>(userId, owner, succeeded);
        case ApiType::CHEER: return SendFor<APIFriendCheer>(userId, owner, succeeded);
        case ApiType::DETAIL: return SendFor<APIFriendDetail>(userId, owner, succeeded);
        case ApiType::REJECT: return SendFor<APIFriendDelete>(userId, owner, succeeded);
    }
}

void FriendAction::TellResult() const {
    const Words& said = words.at(type);
    const std::string result = fmt::format(fmt::runtime(said.result), nickname, CHEER_VALUE);
    SimpleDialog::CreateOneButton(said.title, result)->Show();
}
