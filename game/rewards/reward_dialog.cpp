#include "game/rewards/reward_dialog.h"

#include "game/ui/dialog/dialog_manager.h"

namespace {

using enum DialogFrame::ButtonPosition;

RewardDialog* Create(const RewardDialog::Look& look) {
    auto* dialog = DialogManager::Instance()->CreateDialog<RewardDialog>(
        "Common/Prefabs/Manager/Dialog/Contents/RewardContents");
    dialog->Frame->SetTitleLabel(look.frameTitle);
    dialog->_itemIcon->sprite = look.icon;
    dialog->_itemIcon->SetEnabled(bool(look.icon));
    dialog->_title->text = look.title;
    dialog->_detail->text = look.detail;
    return dialog;
}

}  // namespace

RewardDialog* RewardDialog::CreateOneButton(const Look& look, Callback<> closed) {
    RewardDialog* dialog = Create(look);
    dialog->AddClosingButton(DialogFrame::ButtonType::Close, Center, std::move(closed));
    return dialog;
}

RewardDialog* RewardDialog::CreateTwoButton(const Look& look, Callback<> get) {
    RewardDialog* dialog = Create(look);
    dialog->AddClosingButton(DialogFrame::ButtonType::Get, Right, std::move(get));
    dialog->AddClosingButton(DialogFrame::ButtonType::Cancel, Left);
    return dialog;
}
