// One kind of item that the player holds, in the grid of the item list.
#pragma once

#include <optional>

#include "engine/scene/callback.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "game/data/user/items.h"

// What is held of an item, with what the design says of it.
struct ItemData {
    TrnItemData held;
    ItemType type{};
    std::string name, description;

    static std::optional<ItemData> Of(const TrnItemData& held);  // none where the design doesn't know it
    void ShowIcon(Image& image) const;
};

class ItemCell : public Component {
    FIELDS(ItemCell, Component,
        (Ref<Image>, _icon)
        (Ref<Text>, _count)
        (Ref<Text>, _name))
    ACTIONS(ItemCell, OnClick)

    void SetItemCell(const ItemData& item, Callback<const ItemData&> click);
    void UpdateItemInfo(const ItemData& item);
    void OnClick() { click_(item_); }

  private:
    ItemData item_;
    Callback<const ItemData&> click_;
};
