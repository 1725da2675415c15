#include "game/ui/dialog/law_dialog.h"

#include "game/ui/dialog/dialog_manager.h"

LawDialog* LawDialog::CreateOneButton(DialogFrame::ButtonType closeButton) {
    auto* dialog = DialogManager::Instance()->CreateDialog<LawDialog>(
        "Common/Prefabs/Manager/Dialog/Contents/LawContents");
    DialogFrame& frame = *dialog->Frame;
    frame.setFrameSize(1136, 640);
    frame.SetTitleBarActive(false);
    frame.SetBaseLineActive(false);
    frame.Get<Image>()->sprite = Sprite::Find("Common/Sprites/Popup/bg_white");
    dialog->AddClosingButton(closeButton, DialogFrame::ButtonPosition::Center);
    frame.SetButtonPos({0, -280});
    return dialog;
}
