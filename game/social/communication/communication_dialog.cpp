#include "game/social/communication/communication_dialog.h"

#include "game/social/communication/gift_rules.h"
#include "game/ui/dialog/dialog_manager.h"

CommunicationDialog* CommunicationDialog::CreateTwoButton(std::string title, std::string message,
                                                          Callback<> positive, Callback<> negative,
                                                          DialogFrame::ButtonType positiveButton,
                                                          DialogFrame::ButtonType negativeButton) {
    auto* dialog = DialogManager::Instance()->CreateDialog<CommunicationDialog>(
        "Common/Prefabs/Manager/Dialog/Contents/CommunisationContents");
    dialog->object().name = "CommunicationDialogContents";
    dialog->Frame->SetTitleLabel(std::move(title));
    dialog->_contentsText->text = std::move(message);
    dialog->_cpSlider->SetRange(0, GiftRules::mostPoints, 0);
    dialog->AddClosingButton(positiveButton, DialogFrame::ButtonPosition::Right, std::move(positive));
    dialog->AddClosingButton(negativeButton, DialogFrame::ButtonPosition::Left, std::move(negative));
    return dialog;
}
