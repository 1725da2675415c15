#include "game/ui/dialog/edit_dialog.h"

#include "game/ui/dialog/dialog_frame.h"
#include "game/ui/dialog/dialog_manager.h"

namespace {
constexpr int linesThatFit = 6;
}

EditDialog* EditDialog::Create(std::string title, std::string subTitle, std::string message) {
    auto* dialog = DialogManager::Instance()->CreateDialog<EditDialog>(
        "Common/Prefabs/Manager/Dialog/Contents/EditContents");
    dialog->Frame->SetTitleLabel(std::move(title));
    dialog->_subTitle->text = std::move(subTitle);
    if (std::ranges::count(message, '\n') < linesThatFit) {
        dialog->_scrollRect->movement = ScrollView::Movement::Clamped;
        dialog->_scrollRect->barsHide = true;
    }
    dialog->_contentsText->text = std::move(message);
    return dialog;
}

EditDialog::Handler EditDialog::Confirmed(Handler positive, TextHandler endEdit) {
    return [this, positive = std::move(positive), endEdit = std::move(endEdit)] {
        if (positive) positive();
        if (endEdit) endEdit(_inputField->text);
    };
}

EditDialog* EditDialog::CreateOneButton(Component* owner, std::string title, std::string subTitle,
                                        std::string message, Handler positive, TextHandler endEdit) {
    EditDialog* dialog = Create(std::move(title), std::move(subTitle), std::move(message));
    dialog->AddClosingButton(DialogFrame::ButtonType::OK, DialogFrame::ButtonPosition::Center, owner,
                             dialog->Confirmed(std::move(positive), std::move(endEdit)));
    return dialog;
}

EditDialog* EditDialog::CreateTwoButton(Component* owner, std::string title, std::string subTitle,
                                        std::string message, bool isComment, Handler positive,
                                        TextHandler endEdit, Handler negative) {
    EditDialog* dialog = Create(std::move(title), std::move(subTitle), std::move(message));
    if (isComment) dialog->_inputField->characterLimit = commentLimit;
    dialog->AddClosingButton(DialogFrame::ButtonType::OK, DialogFrame::ButtonPosition::Right, owner,
                             dialog->Confirmed(std::move(positive), std::move(endEdit)));
    dialog->AddClosingButton(DialogFrame::ButtonType::Cancel, DialogFrame::ButtonPosition::Left, owner,
                             std::move(negative));
    return dialog;
}
