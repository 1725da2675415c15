#include "game/shop/store/shop_item_content_manager.h"

#include <fmt/format.h>

#include "game/assets/remote_picture.h"
#include "game/assets/reward.h"
#include "game/data/server_clock.h"
#include "game/shop/currency.h"
#include "game/shop/store/ask_to_pay.h"

void ShopItemContentManager::SetItemContent(ShopOffer offer) {
    offer_ = std::move(offer);
    _title->text = offer_.title;
    _ticker->_abilityDescription =
        offer_.description.empty() ? "アビリティーがありません" : offer_.description;
    RemotePicture::Show(*_icon, ResourceManager::ItemIcon, Reward::ItemPicture(offer_.mstItemId));
    Currency::ShowIcon(*_priceIcon, offer_.paidItemId);
    _price->text = offer_.PriceText();
    ShowCountLimit();
    CheckLimit();
}

void ShopItemContentManager::CheckNeedPoint(std::span<const TrnItemData> items) {
    _button->interactable = Currency::Held(items, offer_.paidItemId) >= offer_.price;
    _mask->SetActive(!_button->interactable);
}

void ShopItemContentManager::ShowCountLimit() {
    _countBase->SetActive(offer_.countLimit != 0);
    _count->text = std::to_string(offer_.countLimit);
    _count->size = _count->text.size() == 1 ? 22 : 16;
}

void ShopItemContentManager::CheckLimit() {
    const std::optional<DateTime> end =
        offer_.end == NON_LIMIT_TIME ? std::nullopt : DateTime::Parse(offer_.end);
    _limitBase->SetActive(end.has_value());
    if (!end) return;
    if (ServerClock::Now() > *end) return object().DestroyNow();
    const std::string text = end->Text();
    _limit->text = fmt::format("{:04}/{:02}/{:02} \n {}まで", end->Year(), end->Month(), end->Day(),
                               text.substr(text.find(' ') + 1));
}

void ShopItemContentManager::ContentClick() {
    AskToPay(offer_.questionTitle, offer_.question, _icon->sprite, offer_.accept);
}
