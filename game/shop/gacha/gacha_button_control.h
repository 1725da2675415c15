// A button that starts a draw: shows how many cards, the price, and whether that is a sale price.
#pragma once

#include "engine/ui/text.h"
#include "game/api/endpoints/gacha.h"
#include "game/shop/currency.h"

class GachaButtonControl : public Component {
    FIELDS(GachaButtonControl, Component,
        (Ref<Text>, _gachaPrice)
        (Ref<Image>, _itemIcon)
        (Ref<Object>, _saleIcon)
        (Ref<Image>, _countImage))

    void Set(const TrnGachaData& row) {
        _gachaPrice->text = std::to_string(row.item_num);
        Currency::ShowIcon(*_itemIcon, row.mst_item_id);
        _saleIcon->SetActive(row.discount_flg == 1);
    }
};
