// Asks the player for a text, such as a name or a comment.
#pragma once

#include "engine/ui/text.h"
#include "engine/ui/widgets/input_field.h"
#include "engine/ui/widgets/scroll_view.h"
#include "game/ui/dialog/dialog_contents.h"

class EditDialog : public DialogContents {
    FIELDS(EditDialog, DialogContents,
        (Ref<ScrollView>, _scrollRect)
        (Ref<Text>, _contentsText)      // notes for the player
        (Ref<InputField>, _inputField)
        (Ref<Text>, _subTitle))

    using Handler = std::function<void()>;
    using TextHandler = std::function<void(std::string text)>;
    static constexpr int commentLimit = 30;  // characters; a name's limit is the template's

    // OK runs `positive`, then `endEdit` with the text.
    static EditDialog* CreateOneButton(Component* owner, std::string title, std::string subTitle,
                                       std::string message, Handler positive, TextHandler endEdit);
    static EditDialog* CreateTwoButton(Component* owner, std::string title, std::string subTitle,
                                       std::string message, bool isComment, Handler positive,
                                       TextHandler endEdit, Handler negative = {});

  private:
    static EditDialog* Create(std::string title, std::string subTitle, std::string message);
    Handler Confirmed(Handler positive, TextHandler endEdit);
};
