#include "game/multi/chat_select_dialog.h"

#include <fmt/format.h>

#include "game/ui/dialog/dialog_manager.h"
#include "game/ui/object_util.h"

ChatSelectDialog* ChatSelectDialog::CreateOneButton(std::string title,
                                                    std::span<const std::string_view> phrases,
                                                    Callback<int> selected) {
    auto* dialog = DialogManager::Instance()->CreateDialog<ChatSelectDialog>(
        "Common/Prefabs/Manager/Dialog/Contents/ChatSelectContents");
    if (!dialog) return nullptr;
    dialog->Frame->setFrameSize(680, 524);
    dialog->Frame->SetTitleLabel(std::move(title));
    for (int index = 0; const std::string_view phrase : phrases) dialog->AddPhrase(index++, phrase, selected);
    dialog->AddClosingButton(DialogFrame::ButtonType::Close, DialogFrame::ButtonPosition::Center);
    return dialog;
}

void ChatSelectDialog::AddPhrase(int index, std::string_view phrase, Callback<int> selected) {
    const int column = index % NumX, row = index / NumX;
    const Vec3 place{OffsetX + SpaceX * static_cast<float>(column),
                     OffsetY + SpaceY * static_cast<float>(row), 0};
    Object* button = ObjectUtil::AddChild(_scrollContent.Get(), _buttonPrefab, place);
    button->name = fmt::format("Phrase{}", index);
    button->Get<ChatButtonCell>()->SetData(phrase);
    button->Get<Button>()->onClick.Add(this, [this, index, selected] {
        selected(index);
        Close();
    });
    _scrollContent->SetSize({_scrollContent->Size().x, std::abs(place.y + SpaceY)});
}
