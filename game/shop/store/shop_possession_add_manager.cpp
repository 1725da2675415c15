#include "game/shop/store/shop_possession_add_manager.h"

#include <fmt/format.h>

#include "game/api/endpoints/shop.h"

void ShopCapacityRow::Set(int held, int capacity) {
    isMax = capacity >= APILimitup::MAX_CARD_COUNT;
    _held->text = std::to_string(held);
    _capacity->text = std::to_string(capacity);
    _next->text =
        isMax ? _capacity->text : fmt::format("<color=#0cff00>{}</color>", capacity + APILimitup::ADD_COUNT);
    _highest->text = fmt::format("(最大 {})", APILimitup::MAX_CARD_COUNT);
}

void ShopPossessionAddManager::SetJewelCount(int64_t paid, int64_t free) {
    const bool mayAdd = !(_tov->isMax && _scene->isMax) && paid + free >= 1;
    const auto show = [mayAdd](Text& now, Text& after, int64_t count, bool pays) {
        now.text = std::to_string(count);
        after.text = mayAdd && pays ? fmt::format("<color=#00ffea>{}</color>", count - 1) : now.text;
    };
    show(*_now.total, *_after.total, paid + free, true);
    show(*_now.paid, *_after.paid, paid, paid >= 1);
    show(*_now.free, *_after.free, free, paid < 1);
    for (const Ref<ShopCapacityRow>& row : {_tov, _scene})
        row->_addButton->interactable = mayAdd && !row->isMax;
}
