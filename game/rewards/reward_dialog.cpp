#include "game/rewards/reward_dialog.h"

#include "game/ui/dialog/dialog_manager.h"

namespace {

using enum DialogFrame::ButtonPosition;

RewardDialog* Create(std::string frameTitle, const RewardNote& note) {
    auto* dialog = DialogManager::Instance()->CreateDialog<RewardDialog>(
        "Common/Prefabs/Manager/Dialog/Contents/RewardContents");
    dialog->Frame->SetTitleLabel(std::move(frameTitle));
    note.ShowPicture(*dialog->_slot);
    dialog->_title->text = note.title;
    dialog->_detail->text = note.message;
    return dialog;
}

}  // namespace

RewardDialog* RewardDialog::CreateOneButton(std::string frameTitle, const RewardNote& note,
                                            Callback<> closed) {
    RewardDialog* dialog = Create(std::move(frameTitle), note);
    dialog->AddClosingButton(DialogFrame::ButtonType::Close, Center, std::move(closed));
    return dialog;
}

RewardDialog* RewardDialog::CreateTwoButton(std::string frameTitle, const RewardNote& note, Callback<> get) {
    RewardDialog* dialog = Create(std::move(frameTitle), note);
    dialog->AddClosingButton(DialogFrame::ButtonType::Get, Right, std::move(get));
    dialog->AddClosingButton(DialogFrame::ButtonType::Cancel, Left);
    return dialog;
}
