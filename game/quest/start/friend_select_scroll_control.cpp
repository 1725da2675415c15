#include "game/quest/start/friend_select_scroll_control.h"

#include <algorithm>

#include "engine/base/log.h"
#include "game/app/frame/screen.h"
#include "game/parts/hand_over.h"
#include "game/ui/dialog/dialog_contents.h"
#include "game/ui/object_util.h"

void FriendSelectCharacterCell::SetFriendInfo(const ResponseQuestMap::SupportUserData& supporter,
                                              Callback<FriendSelectCharacterCell&> tap) {
    FriendId = supporter.trn_user_id;
    FriendMstCharacterId = supporter.mst_character_id;
    IsFriend = supporter.friend_flg == 1;
    _face->ShowTovCard(supporter.mst_tov_card_id, supporter.level);
    Get<Button>()->onClick.Add(this, [this, tap] { tap(*this); });
}

void FriendSelectCharacterCell::ShowProfile() {
    object().GetInParents<DialogContents>()->Close();
    HandOver::_selectedUserId = FriendId;
    Screen::Leave("OtherProfile");
}

void FriendSelectScrollControl::CreateFriendCell(Supporters supporters) {
    _supporterInfo = std::move(supporters);
    for (Object* old : object().Children()) old->DestroyNow();
    for (const auto& supporter : _supporterInfo) {
        if (supporter.mst_tov_card_id == 0) {
            Log::Error("{}のmst_tov_card_idが0!!", supporter.nickname);
            continue;
        }
        Object* cell = ObjectUtil::AddChild(&object(), _friendCellPref);
        cell->name = std::to_string(cell->SiblingIndex());
        cell->Get<FriendSelectCharacterCell>()->SetFriendInfo(
            supporter,
            {this, [this](FriendSelectCharacterCell& clicked) { OnClickFriendCharacterCell(clicked); }});
    }
    if (auto* first = object().GetInChildren<FriendSelectCharacterCell>()) OnClickFriendCharacterCell(*first);
}

void FriendSelectScrollControl::Choose(int friendId) {
    for (auto* cell : object().GetAllInChildren<FriendSelectCharacterCell>())
        if (cell->FriendId == friendId) return OnClickFriendCharacterCell(*cell);
}

void FriendSelectScrollControl::OnClickFriendCharacterCell(FriendSelectCharacterCell& clicked) {
    CurrentSelectFriend = &clicked;
    for (auto* cell : object().GetAllInChildren<FriendSelectCharacterCell>())
        cell->UpdateSelectFrame(cell->FriendId == clicked.FriendId);
    const auto lender =
        std::ranges::find(_supporterInfo, clicked.FriendId, &ResponseQuestMap::SupportUserData::trn_user_id);
    _selectFriendLevel->text = fmt::format("Lv.{}", lender->level);
    _selectFriendName->text = lender->nickname;
    _friendedIcon->SetActive(clicked.IsFriend);
    onChoose(clicked.FriendId);
}
