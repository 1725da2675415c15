// The screen on which the player chooses the support: the one character whom others may borrow, with its cards. Each
// character keeps its own choice; what has changed is saved as the player leaves, and the one that is shown is lent.
#pragma once

#include "game/api/endpoints/decks.h"
#include "game/app/frame/screen.h"
#include "game/team/slot_editor.h"

namespace TeamFormation {

class SupportFormationControl : public Screen {
    FIELDS(SupportFormationControl, Screen, (Ref<SlotEditor>, _editor))

    void Start() override;
    void Refresh() override;
    void Save(std::function<void()> go) override;

  private:
    void OnSuccessLeaderListApi(ResponseLeaderList& reply);

    std::map<int, SlotChoice> _leaderDataList, saved_;  // by character
};

}  // namespace TeamFormation
