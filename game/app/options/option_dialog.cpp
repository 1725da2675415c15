#include "game/app/options/option_dialog.h"

#include "game/ui/dialog/dialog_manager.h"

OptionDialog* OptionDialog::Create(Component* owner, Handler positive, Handler negative, bool isAdv) {
    auto* dialog = DialogManager::Instance()->CreateDialog<OptionDialog>(
        "Common/Prefabs/Manager/Dialog/Contents/OptionContents");
    if (!dialog) return nullptr;
    DialogFrame& frame = *dialog->Frame;
    frame.SetTitleLabel("オプション");
    using enum DialogFrame::ButtonType;
    using enum DialogFrame::ButtonPosition;
    if (isAdv) {
        dialog->AddButton(Close, Center, owner, std::move(positive));
    } else {
        dialog->AddButton(Retire, Right, owner, std::move(positive));
        dialog->AddButton(Close, Left, owner, std::move(negative));
    }
    const Vec2 size = frame.object().Size();
    frame.setFrameSize(size.x + 200, size.y + 100);
    return dialog;
}

void OptionDialog::AddButton(DialogFrame::ButtonType type, DialogFrame::ButtonPosition position,
                             Component* owner, Handler closed) {
    AddClosingButton(type, position, this, [this, owner = Ref<Component>(owner), closed = std::move(closed)] {
        OnCloseCompleteCallBack = [owner, closed] {
            if (closed && (!owner.WasSet() || owner)) closed();
        };
    });
}
