#include "game/ui/dialog/edit_dialog.h"

#include "engine/ui/input.h"
#include "game/data/user/player_name.h"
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

void EditDialog::AddOk(DialogFrame::ButtonPosition position, Callback<> positive,
                       Callback<std::string> endEdit) {
    ButtonManager* ok =
        AddClosingButton(DialogFrame::ButtonType::OK, position, {this, [this, positive, endEdit] {
        positive();
        endEdit(_inputField->text);
    }});
    ok->interactable = false;
    _inputField->onChanged.Add(ok, [ok](const std::string& text) {
        ok->interactable = !PlayerName::WithoutLeadingBlanks(text).empty();
    });
    _inputField->onEnter.Add(ok, [ok] {
        if (ok->interactable) ok->onClick();
    });
}

void EditDialog::OnShowComplete() {
    Input::Current().Select(_inputField.Get());
    DialogContents::OnShowComplete();
}

EditDialog* EditDialog::CreateOneButton(std::string title, std::string subTitle, std::string message,
                                        Callback<> positive, Callback<std::string> endEdit) {
    EditDialog* dialog = Create(std::move(title), std::move(subTitle), std::move(message));
    dialog->AddOk(DialogFrame::ButtonPosition::Center, std::move(positive), std::move(endEdit));
    return dialog;
}

EditDialog* EditDialog::CreateTwoButton(std::string title, std::string subTitle, std::string message,
                                        bool isComment, Callback<> positive, Callback<std::string> endEdit,
                                        Callback<> negative) {
    EditDialog* dialog = Create(std::move(title), std::move(subTitle), std::move(message));
    if (isComment) dialog->_inputField->characterLimit = commentLimit;
    dialog->AddOk(DialogFrame::ButtonPosition::Right, std::move(positive), std::move(endEdit));
    dialog->AddClosingButton(DialogFrame::ButtonType::Cancel, DialogFrame::ButtonPosition::Left,
                             std::move(negative));
    return dialog;
}
