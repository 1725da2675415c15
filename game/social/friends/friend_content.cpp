#include "game/social/friends/friend_content.h"

#include <fmt/format.h>

#include "engine/base/log.h"
#include "game/social/friends/friend_order.h"

void FriendContent::SetContent(const TrnFriendData& data, UserType userType, Callback<FriendAction> pressed) {
    _friendData = data;
    _callback = std::move(pressed);
    _face->ShowTovCard(data.mst_tov_card_id);
    SetContent(data.level, data.nickname, userType);
    _lastLoginTime->text = FormatLastLoginTime(data.last_login_timestamp, TrnFriendData::Clock());

    const std::pair<Ref<Button>, UserType> buttons[] = {
        {_cheerButton, Friend},      {_releaseButton, Friend},          {_cancelRequestButton, Request},
        {_approvalButton, Approval}, {_cancelApprovalButton, Approval}, {_requestButton, Search}};
    for (const auto& [button, list] : buttons) button->object().SetActive(list == _userType);
    if (_userType == Friend) Log::Info("content.CheerFlg:{}", CheerFlg());
    _cheerButton->interactable = CheerFlg() == 0;
    _requestButton->interactable =
        StatusCode() != FriendStatusCode::REQUESTING && StatusCode() != FriendStatusCode::FRIENDED;
}

void FriendContent::SetContent(int userLevel, const std::string& userName, UserType userType) {
    _userType = userType;
    _userLevel->text = fmt::format("Lv.{}", userLevel);
    _userName->text = userName;
}
