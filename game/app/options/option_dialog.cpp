#include "game/app/options/option_dialog.h"

#include "game/ui/dialog/dialog_manager.h"

OptionDialog* OptionDialog::Create(Callback<> positive, Callback<> negative, bool isAdv) {
    auto* dialog = DialogManager::Instance()->CreateDialog<OptionDialog>(
        "Common/Prefabs/Manager/Dialog/Contents/OptionContents");
    DialogFrame& frame = *dialog->Frame;
    frame.SetTitleLabel("オプション");
    using enum DialogFrame::ButtonType;
    using enum DialogFrame::ButtonPosition;
    if (isAdv) {
        dialog->AddButton(Close, Center, std::move(positive));
    } else {
        dialog->AddButton(Retire, Right, std::move(positive));
        dialog->AddButton(Close, Left, std::move(negative));
    }
    const Vec2 size = frame.object().Size();
    frame.setFrameSize(size.x + 200, size.y + 100);
    return dialog;
}

void OptionDialog::AddButton(DialogFrame::ButtonType type, DialogFrame::ButtonPosition position,
                             Callback<> closed) {
    AddClosingButton(type, position, {this, [this, closed] { OnCloseCompleteCallback = closed; }});
}
