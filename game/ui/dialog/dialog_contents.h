// The content of a dialog. Every dialog's class derives from this; DialogManager puts it into a frame.
#pragma once

#include <functional>

#include "game/ui/dialog/dialog_frame.h"

class DialogContents : public Component {
    FIELDS(DialogContents, Component, )
    ACTIONS(DialogContents, Show, Close)

    Ref<DialogFrame> Frame;
    std::function<void()> OnOpenCompleteCallBack;
    std::function<void()> OnCloseCompleteCallBack;  // the dialog still stands then

    void Show();
    void Close();

    // A button that closes the dialog and then calls `handler`, while its owner lives.
    ButtonManager* AddClosingButton(DialogFrame::ButtonType type, DialogFrame::ButtonPosition pos,
                                    Component* owner = nullptr, std::function<void()> handler = {});

    virtual void OnShowComplete();  // it has unfolded
    virtual void OnCloseComplete();

  private:
    void RemoveDialog();
};
