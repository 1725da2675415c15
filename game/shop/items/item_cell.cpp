#include "game/shop/items/item_cell.h"

#include "game/assets/remote_picture.h"
#include "game/assets/reward.h"
#include "game/data/master/master_tables.h"

std::optional<ItemData> ItemData::Of(const TrnItemData& held) {
    const MstItem* design = MstData.mst_item.Find(held.mst_item_id);
    if (!design) return std::nullopt;
    return ItemData{held, design->type, design->name, design->flavor_text};
}

void ItemData::ShowIcon(Image& image) const {
    RemotePicture::Show(image, ResourceManager::ItemIcon, Reward::ItemPicture(held.mst_item_id));
}

void ItemCell::SetItemCell(const ItemData& item, Callback<const ItemData&> click) {
    click_ = std::move(click);
    item.ShowIcon(*_icon);
    UpdateItemInfo(item);
}

void ItemCell::UpdateItemInfo(const ItemData& item) {
    item_ = item;
    _name->text = item.name;
    _count->text = std::to_string(item.held.have_count);
}
