#include "game/quest/skip/skip_frame.h"

#include "game/ui/dialog/dialog_manager.h"

void StandBelowHeader(DialogContents& dialog) {
    dialog.Frame->setFrameSize(876, 506);
    DialogManager::Instance()->SetCameraDepth(dialog.Frame->object(), DialogManager::belowTheFrame);
}
