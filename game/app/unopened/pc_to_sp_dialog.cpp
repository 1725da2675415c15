#include "game/app/unopened/pc_to_sp_dialog.h"

#include "game/ui/dialog/dialog_manager.h"

PcToSpDialog* PcToSpDialog::CreateOneButton(DialogFrame::ButtonType closeButton) {
    auto* dialog = DialogManager::Instance()->CreateDialog<PcToSpDialog>(
        "Common/Prefabs/Manager/Dialog/Contents/PcToSpContents");
    if (dialog) dialog->FillScreen(closeButton);
    return dialog;
}
