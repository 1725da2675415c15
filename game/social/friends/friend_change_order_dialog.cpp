#include "game/social/friends/friend_change_order_dialog.h"

#include "game/ui/dialog/dialog_manager.h"

FriendChangeOrderDialog* FriendChangeOrderDialog::CreateTwoButton(
    std::string title, const FriendChangeOrderData& changeOrder, bool friended,
    Callback<FriendChangeOrderData> positive, Callback<> negative, ButtonType positiveButton,
    ButtonType negativeButton) {
    auto* dialog = DialogManager::Instance()->CreateDialog<FriendChangeOrderDialog>(
        "Common/Prefabs/Manager/Dialog/Contents/FriendChangeOrderContents");
    dialog->Choose(changeOrder.sort, changeOrder.order);
    dialog->Frame->SetTitleLabel(std::move(title));
    const Callback<> confirmed{dialog, [dialog, positive] { positive({dialog->_sort, dialog->_order}); }};
    dialog->AddClosingButton(positiveButton, DialogFrame::ButtonPosition::Right, confirmed);
    dialog->AddClosingButton(negativeButton, DialogFrame::ButtonPosition::Left, std::move(negative));
    for (const Ref<Object>& object : dialog->_inActiveObjects) object->SetActive(!friended);
    if (Object* line = dialog->Frame->object().Find("BaseLine")) line->SetActive(false);
    return dialog;
}
