#include "game/social/friends/friend_content.h"

#include <fmt/format.h>

#include "game/social/friends/friend_order.h"

void FriendContent::SetContent(const TrnFriendData& data, UserType userType, Callback<FriendAction> pressed) {
    _friendData = data;
    _callback = std::move(pressed);
    _face->ShowTovCard(data.mst_tov_card_id);
    _userlevel->text = fmt::format("Lv.{}", data.level);
    _userName->text = data.nickname;
    _lastLoginTime->text = FormatLastLoginTime(data.last_login_timestamp, TrnFriendData::Clock());

    const std::pair<Ref<Button>, UserType> buttons[] = {
        {_cheerButton, Friend},      {_releaseButton, Friend},          {_cancelRequestButton, Request},
        {_approvalButton, Approval}, {_cancelApprovalButton, Approval}, {_requestButton, Search}};
    for (const auto& [button, list] : buttons) button->object().SetActive(list == userType);
    _cheerButton->interactable = data.cheer_flg == 0;
    _requestButton->interactable = FriendStatusCode(data.status) != FriendStatusCode::REQUESTING;
}
