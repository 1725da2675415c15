// The content of a dialog. Every dialog's class derives from this; DialogManager puts it into a frame.
#pragma once

#include "engine/scene/tween.h"
#include "game/ui/dialog/dialog_frame.h"

class DialogContents : public Component {
    FIELDS(DialogContents, Component, )
    ACTIONS(DialogContents, Show, Close)

    Ref<DialogFrame> Frame;
    Callback<> OnOpenCompleteCallback;
    Callback<> OnCloseCompleteCallback;  // the dialog still stands then
    bool outlivesScene = false;          // for what the player must read wherever the game has gone meanwhile

    void Show();
    void Close();

    // A button that closes the dialog and then calls `handler`.
    ButtonManager* AddClosingButton(DialogFrame::ButtonType type, DialogFrame::ButtonPosition pos,
                                    Callback<> handler = {});
    // Makes it a notice as large as the screen, with that one button.
    void FillScreen(DialogFrame::ButtonType closeButton);

    virtual void OnShowComplete();  // it has unfolded
    virtual void OnCloseComplete();

  private:
    void RemoveDialog();

    Tween unfolding_;
};
