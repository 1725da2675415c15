// Picks one of a list of phrases, in a room and in its battle. Players write nothing themselves: what travels is the
// phrase's place in the list.
#pragma once

#include <span>

#include "engine/ui/text.h"
#include "engine/ui/widgets/scroll_view.h"
#include "game/ui/dialog/dialog_contents.h"

class ChatButtonCell : public Component {
    FIELDS(ChatButtonCell, Component,
        (Ref<Text>, _LabelText))

    void SetData(std::string_view phrase) { _LabelText->text = phrase; }
};

class ChatSelectDialog : public DialogContents {
    FIELDS(ChatSelectDialog, DialogContents,
        (Prefab, _buttonPrefab)
        (float, OffsetX)
        (float, OffsetY)
        (float, SpaceX)
        (float, SpaceY)
        (int, NumX, 1)  // buttons in a row
        (Ref<Object>, _scrollContent))

    // Not yet shown. A phrase calls `selected`, and closes the dialog.
    static ChatSelectDialog* CreateOneButton(std::string title, std::span<const std::string_view> phrases,
                                             Callback<int> selected = {});

    Object* GetDialogObject() const { return Frame ? &Frame->object() : nullptr; }

  private:
    void AddPhrase(int index, std::string_view phrase, Callback<int> selected);
};
