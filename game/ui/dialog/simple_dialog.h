// A message with one or two buttons. Both close it; then the handler of whoever asked runs, while its owner lives.
//
//     SimpleDialog::CreateOneButton(this, "確認", "保存しました。")->Show();
#pragma once

#include "engine/ui/text.h"
#include "engine/ui/widgets/scroll_view.h"
#include "game/ui/dialog/dialog_contents.h"
#include "game/ui/dialog/dialog_frame.h"

class SimpleDialog : public DialogContents {
    FIELDS(SimpleDialog, DialogContents,
        (Ref<ScrollView>, _scrollRect)     // for long messages
        (Ref<Text>, _contentsText)
        (Ref<Object>, _scrollTextObj)
        (Ref<Text>, _noScrollText)         // for those that fit
        (std::string, m_Title)
        (std::string, m_Message))

    using ButtonType = DialogFrame::ButtonType;
    using Handler = std::function<void()>;

    static SimpleDialog* CreateOneButton(Component* owner, std::string title, std::string message,
                                         Handler positive = {}, ButtonType positiveButton = ButtonType::OK);
    static SimpleDialog* CreateTwoButton(Component* owner, std::string title, std::string message,
                                         Handler positive, Handler negative = {},
                                         ButtonType positiveButton = ButtonType::OK,
                                         ButtonType negativeButton = ButtonType::Cancel);

    void Start() override;
    void OnShowComplete() override;
};
