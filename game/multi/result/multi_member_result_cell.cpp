#include "game/multi/result/multi_member_result_cell.h"

#include <fmt/format.h>

#include "game/api/connection_manager.h"
#include "game/api/endpoints/friends.h"
#include "game/data/common_data.h"
#include "game/multi/result/multi_member_status_view_manager.h"
#include "game/ui/dialog/simple_dialog.h"
#include "game/ui/object_util.h"

namespace {
constexpr const char* friendTitle = "フレンド申請";
}  // namespace

void MultiMemberResultCell::SetData(const RoomNetworkManager::MemberResultData& member,
                                    Object& teamViewParent) {
    _userId = member._id;
    _deckData = member._deckData;
    _teamViewParent = &teamViewParent;
    _leaderIcon->ShowTovCard(member._leaderId);
    _hostIcon->SetActive(member._isHost);
    _levelText->text = fmt::format("Lv.{}", member._level);
    _nameText->text = member._name;
    _damageText->text = fmt::format("与えたダメージ：{}", member._totalDamage);
    const bool isAnother = _userId != CommonData::_header.TrnUserId();
    _TeamButton->SetActive(isAnother);
    _FriendButton->object().SetActive(isAnother);
    if (Rooms().IsRequested(_userId)) ShowRequested();
}

void MultiMemberResultCell::TeamButtonClick() {
    ObjectUtil::AddChild(_teamViewParent.Get(), _teamViewPrefab)
        ->Get<MultiMemberStatusViewManager>()
        ->SetData(_levelText->text, _nameText->text, _deckData);
}

void MultiMemberResultCell::FriendButtonClick() {
    const std::string question = _nameText->text + "さんへフレンドの申請を行います\nよろしいでしょうか？";
    SimpleDialog::CreateTwoButton(friendTitle, question, {this, [this] { ConnectFriendRequest(); }})->Show();
}

void MultiMemberResultCell::ConnectFriendRequest() {
    APIFriendRequest request;
    request.user_id = _userId;
    ConnectionManager::Request(this, request, {.success = [this](ResponseFriendRequest&) {
        Rooms().RequestAdd(_userId);
        ShowRequested();
        SimpleDialog::CreateOneButton(friendTitle, _nameText->text + "さんへフレンド申請を行いました。")
            ->Show();
    }});
}

void MultiMemberResultCell::ShowRequested() {
    _FriendButton->interactable = false;
    _FriendButton->Get<Image>()->sprite = _requestedSprite;
}
