#include "game/shop/items/item_detail_dialog.h"

#include "game/data/common_data.h"
#include "game/parts/item_use_scroll_dialog.h"
#include "game/ui/dialog/dialog_manager.h"

using Position = DialogFrame::ButtonPosition;

ItemDetailDialog* ItemDetailDialog::CreateOneButton(const ItemData& item, ButtonType closeButton) {
    auto* dialog = DialogManager::Instance()->CreateDialog<ItemDetailDialog>(
        "Common/Prefabs/Manager/Dialog/Contents/ItemDetailContents");
    dialog->object().name = "ItemDetailDialogContents";
    dialog->Describe(item);
    dialog->AddClosingButton(closeButton, Position::Center);
    return dialog;
}

void ItemDetailDialog::Describe(const ItemData& item) {
    Frame->SetTitleLabel(item.name);
    item.ShowIcon(*_icon);
    _haveCount->text = std::to_string(item.held.have_count);
    _message->text = item.description;
}

ItemUseDialog* ItemUseDialog::CreateEditTwoButton(const ItemData& item, Callback<int, int> positive,
                                                  Callback<> negative, ButtonType positiveButton,
                                                  ButtonType negativeButton) {
    auto* dialog = DialogManager::Instance()->CreateDialog<ItemUseDialog>(
        "Common/Prefabs/Manager/Dialog/Contents/ItemUseContents");
    dialog->object().name = "ItemUseDialogContents";
    dialog->Describe(item);
    dialog->_posButton = dialog->AddClosingButton(positiveButton, Position::Right,
                                                  {dialog, [dialog, positive, id = item.held.mst_item_id] {
        positive(id, dialog->_useCount->Count());
    }});
    if (negative)
        dialog->Frame->AddButton(negativeButton, Position::Left, std::move(negative));
    else
        dialog->AddClosingButton(negativeButton, Position::Left);
    dialog->_useCount->SetRange(0, ItemUseScrollDialog::UsableCount(item.held, CommonData::_header.Ap()), 0);
    return dialog;
}
