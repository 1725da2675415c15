#include "game/shop/items/item_narrowing_dialog.h"

#include <fmt/format.h>

#include <algorithm>

#include "game/ui/dialog/dialog_manager.h"

namespace {

constexpr struct {
    const char *name, *picture;
} kinds[] = {{"Event", "event"}, {"Recovery", "kaihuku"}, {"Evolution", "evo"},
             {"Gacha", "gacha"}, {"Present", "present"},  {"Other", "etc"}};

SpritePtr PictureOf(std::string_view kind, bool isOn) {
    return Sprite::Find(
        fmt::format("Common/Sprites/Popup/Filter/filter_item_{}_{}", kind, isOn ? "on" : "off"));
}

}  // namespace

ItemNarrowingDialog* ItemNarrowingDialog::CreateTwoButton(std::string title,
                                                          const std::optional<Names>& filters,
                                                          Callback<Names> positive, Callback<> negative,
                                                          ButtonType positiveButton,
                                                          ButtonType negativeButton) {
    auto* dialog = DialogManager::Instance()->CreateDialog<ItemNarrowingDialog>(
        "Common/Prefabs/Manager/Dialog/Contents/ItemNarrowingContents");
    dialog->Frame->SetTitleLabel(std::move(title));
    dialog->Frame->SetBaseLineActive(false);
    dialog->AddClosingButton(positiveButton, DialogFrame::ButtonPosition::Right,
                             {dialog, [dialog, positive] { positive(dialog->Chosen()); }});
    dialog->AddClosingButton(negativeButton, DialogFrame::ButtonPosition::Left, std::move(negative));
    for (size_t i = 0; i < std::size(kinds); i++)
        dialog->isOn_[i] = !filters || std::ranges::count(*filters, kinds[i].name) > 0;
    dialog->ShowButtons();
    return dialog;
}

void ItemNarrowingDialog::OnClickKind(int kind) {
    isOn_.flip(kind);
    ShowButtons();
}

void ItemNarrowingDialog::OnClickAll() {
    isOn_.all() ? isOn_.reset() : isOn_.set();
    ShowButtons();
}

void ItemNarrowingDialog::ShowButtons() {
    for (size_t i = 0; i < std::size(kinds); i++)
        _kindButtons[i]->sprite = PictureOf(kinds[i].picture, isOn_[i]);
    _allButton->sprite = PictureOf("all", isOn_.all());
}

ItemNarrowingDialog::Names ItemNarrowingDialog::Chosen() const {
    Names names;
    for (size_t i = 0; i < std::size(kinds); i++)
        if (isOn_[i]) names.emplace_back(kinds[i].name);
    return names;
}
