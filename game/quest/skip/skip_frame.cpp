#include "game/quest/skip/skip_frame.h"

#include "game/ui/dialog/dialog_manager.h"

Routine StandBelowHeader(DialogContents& dialog) {
    dialog.Frame->setFrameSize(876, 506);
    DialogManager::Instance()->SetCameraDepth(0);
    const Ref<Object> ofTheScene = Object::Create("SkipWitness");
    dialog.OnCloseCompleteCallBack = {ofTheScene.Get(), [ofTheScene] { ofTheScene->Destroy(); }};
    co_await Until{[ofTheScene] { return !ofTheScene; }};
    DialogManager::Instance()->RemoveDialog(dialog.Frame->object());
}
