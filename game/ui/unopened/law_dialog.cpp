#include "game/ui/unopened/law_dialog.h"

#include "game/ui/dialog/dialog_manager.h"

LawDialog* LawDialog::CreateOneButton(DialogFrame::ButtonType closeButton) {
    auto* dialog = DialogManager::Instance()->CreateDialog<LawDialog>(
        "Common/Prefabs/Manager/Dialog/Contents/LawContents");
    dialog->FillScreen(closeButton);
    return dialog;
}
