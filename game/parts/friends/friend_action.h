// What one player can do to another, on the friend screen as on a profile: the question before it, its request, and the
// word after it.
#pragma once

#include <string>

#include "engine/scene/callback.h"
#include "engine/scene/component.h"

enum class ApiType { REQUEST, REQUEST_DELETE, APPROVAL, APPROVAL_DELETE, CHEER, DETAIL, REJECT };

struct FriendAction {
    static constexpr int CHEER_VALUE = 1;  // the AP that a cheer is said to bring

    ApiType type;
    int userId;
    std::string nickname;
    int mstTovCardId = 0;  // which stands for him in the dialogs

    // A look at the details has neither dialog.
    void Confirm(Callback<> confirmed, Callback<> declined = {}) const;
    // `succeeded` gets what was done: to ask somebody who has asked already is to approve. After `failed` the other may
    // have changed what stands between the two.
    void Send(Component* owner, Callback<FriendAction> succeeded, Callback<> failed) const;
    void TellResult(Callback<> closed = {}) const;
};
