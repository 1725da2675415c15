#include "game/ui/dialog/dialog_contents.h"

#include "engine/scene/tween.h"
#include "engine/ui/canvas_group.h"
#include "game/app/audio/simple_audio_manager.h"
#include "game/ui/dialog/dialog_manager.h"

namespace {
constexpr float moveSeconds = 0.35f;
}

void DialogContents::Show() {
    Object& frame = Frame->object();
    frame.SetScale({0, 0, 0});
    Tween::Scale(frame, {1, 1, 1}, moveSeconds).With(Ease::InOutBack).RealTime().Then({this, [this] {
        OnShowComplete();
    }});
    DialogManager& manager = *DialogManager::Instance();
    manager.setFadeIn();
    frame.SetActive(true);
    SimpleAudioManager::Instance()->PlaySE("velk_se005");
    frame.SetSiblingIndex(-1);
    manager.AddDialog(frame);
}

void DialogContents::Close() {
    Object& frame = Frame->object();
    frame.GetOrAdd<CanvasGroup>()->takesTouch = false;  // a second button must not be pressed while it folds
    Tween::Scale(frame, {1, 0, 0}, moveSeconds).With(Ease::InOutBack).RealTime().Then({this, [this] {
        RemoveDialog();
    }});
    SimpleAudioManager::Instance()->PlaySE("velk_se014");
    DialogManager::Instance()->setFadeOut();
}

ButtonManager* DialogContents::AddClosingButton(DialogFrame::ButtonType type, DialogFrame::ButtonPosition pos,
                                                Callback<> handler) {
    return Frame->AddButton(type, pos, {this, [this, handler] {
        Close();
        handler();
    }});
}

void DialogContents::RemoveDialog() {
    OnCloseComplete();
    if (Frame) DialogManager::Instance()->RemoveDialog(Frame->object());
}

void DialogContents::OnShowComplete() { OnOpenCompleteCallBack(); }

void DialogContents::OnCloseComplete() { OnCloseCompleteCallBack(); }
