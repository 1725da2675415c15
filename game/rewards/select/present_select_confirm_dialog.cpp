#include "game/rewards/select/present_select_confirm_dialog.h"

#include "game/parts/rewards/reward_picture.h"
#include "game/ui/dialog/dialog_manager.h"

PresentSelectConfirmDialog* PresentSelectConfirmDialog::CreateTwoButton(std::string title,
                                                                        std::string message,
                                                                        const Candidate& candidate,
                                                                        Callback<> positive) {
    auto* dialog = DialogManager::Instance()->CreateDialog<PresentSelectConfirmDialog>(
        "Common/Prefabs/Manager/Dialog/Contents/PresentSelectConfirmContents");
    dialog->Frame->SetTitleLabel(std::move(title));
    dialog->Frame->setFrameSize(800, 520);
    dialog->_contentsText->text = std::move(message);
    dialog->_name->text = candidate.name;
    dialog->_card->object().SetActive(bool(candidate.card));
    dialog->_card->Show(candidate.card);
    if (!candidate.card) RewardPicture::Show(*dialog->_itemPicture, candidate.AsItem());
    dialog->AddClosingButton(DialogFrame::ButtonType::OK, DialogFrame::ButtonPosition::Right,
                             std::move(positive));
    dialog->AddClosingButton(DialogFrame::ButtonType::Cancel, DialogFrame::ButtonPosition::Left);
    return dialog;
}
