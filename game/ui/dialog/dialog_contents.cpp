#include "game/ui/dialog/dialog_contents.h"

#include "engine/ui/input.h"
#include "game/audio/simple_audio_manager.h"
#include "game/ui/dialog/dialog_manager.h"

namespace {
constexpr float moveSeconds = 0.35f;
// How long players need, after a dialog has opened, to notice it and stop tapping.
constexpr float earlySeconds = 0.6f;
}  // namespace

void DialogContents::Show() {
    Object& frame = Frame->object();
    frame.SetScale({0, 0, 0});
    unfolding_ = Tween::Scale(frame, {1, 1, 1}, moveSeconds).With(Ease::InOutBack).RealTime();
    unfolding_.Then({this, [this] {
        DialogManager::Instance()->SetMoving(Frame->object(), false);
        if (ignoresEarlyTaps)
            for (ButtonManager* button : Frame->_buttonParent->GetAllInChildren<ButtonManager>())
                button->Rest(earlySeconds);
        OnShowComplete();
    }});
    DialogManager& manager = *DialogManager::Instance();
    manager.setFadeIn();
    frame.SetActive(true);
    SimpleAudioManager::Instance()->PlaySE(SoundName::Open);
    manager.AddDialog(frame);
    manager.SetMoving(frame, true);
    Input::Current().IgnoreRepeats();
}

void DialogContents::Close() {
    Object& frame = Frame->object();
    unfolding_.Stop();
    DialogManager::Instance()->SetMoving(frame, true);
    Input::Current().IgnoreRepeats();
    Tween::Scale(frame, {1, 0, 0}, moveSeconds).With(Ease::InOutBack).RealTime().Then({this, [this] {
        RemoveDialog();
    }});
    SimpleAudioManager::Instance()->PlaySE(SoundName::Close);
    if (DialogManager::Instance()->Count() == 1) DialogManager::Instance()->setFadeOut();
}

ButtonManager* DialogContents::AddClosingButton(DialogFrame::ButtonType type, DialogFrame::ButtonPosition pos,
                                                Callback<> handler) {
    return Frame->AddButton(type, pos, {this, [this, handler] {
        Close();
        handler();
    }});
}

void DialogContents::FillScreen(DialogFrame::ButtonType closeButton) {
    Frame->setFrameSize(1136, 640);
    Frame->SetTitleBarActive(false);
    Frame->SetBaseLineActive(false);
    Frame->Get<Image>()->sprite = Sprite::Find("Common/Sprites/Popup/bg_white");
    AddClosingButton(closeButton, DialogFrame::ButtonPosition::Center);
    Frame->SetButtonPos({0, -268});  // above the line of the frame
}

void DialogContents::RemoveDialog() {
    OnCloseComplete();
    if (Frame) DialogManager::Instance()->RemoveDialog(Frame->object());
}

void DialogContents::OnShowComplete() { OnOpenCompleteCallback(); }

void DialogContents::OnCloseComplete() { OnCloseCompleteCallback(); }
