// The supporters on offer, as a row of cards of which one is chosen, and who lends that one.
#pragma once

#include "engine/scene/callback.h"
#include "engine/scene/template.h"
#include "game/api/endpoints/quests.h"
#include "game/parts/card_face.h"

using Supporters = std::vector<ResponseQuestMap::SupportUserData>;

class FriendSelectCharacterCell : public Component {
    FIELDS(FriendSelectCharacterCell, Component,
        (Ref<CardFace>, _face)
        (Ref<Object>, _selectedFrame))
    ACTIONS(FriendSelectCharacterCell, ShowProfile)

    int FriendId = 0;
    int FriendMstCharacterId = 0;
    bool IsFriend = false;

    void SetFriendInfo(const ResponseQuestMap::SupportUserData& supporter,
                       Callback<FriendSelectCharacterCell&> tap);
    void UpdateSelectFrame(bool isShown) { _selectedFrame->SetActive(isShown); }
    void ShowProfile();  // gives up the dialog around it
};

class FriendSelectScrollControl : public Component {
    FIELDS(FriendSelectScrollControl, Component,
        (Ref<Text>, _selectFriendLevel)
        (Ref<Text>, _selectFriendName)
        (Ref<Object>, _friendedIcon)
        (Prefab, _friendCellPref))

    Ref<FriendSelectCharacterCell> CurrentSelectFriend;  // none when nobody is on offer
    Callback<int> onChoose;

    void CreateFriendCell(Supporters supporters);  // and chooses the first
    void Choose(int friendId);                     // if he is on offer

  private:
    void OnClickFriendCharacterCell(FriendSelectCharacterCell& clicked);

    Supporters _supporterInfo;
};
