#include "game/shop/currency.h"

#include <fmt/format.h>

#include <algorithm>

#include "game/assets/remote_picture.h"
#include "game/data/common_data.h"

int64_t Currency::Held(std::span<const TrnItemData> items, int mstItemId) {
    const CommonResponse& header = CommonData::_header;
    if (IsTimeStone(mstItemId)) return int64_t{header.PaymentCurrency()} + header.FreeCurrency();
    const auto found = std::ranges::find(items, mstItemId, &TrnItemData::mst_item_id);
    return found == items.end() ? 0 : found->have_count;
}

void Currency::ShowIcon(Image& image, int mstItemId) {
    const char* builtIn = IsTimeStone(mstItemId)   ? "Common/Sprites/Icon/icn_jikuseki"
                          : mstItemId == coin      ? "Common/Sprites/Icon/icn_tovcoin"
                          : mstItemId == bondPoint ? "Common/Sprites/Icon/icn_kizuna"
                                                   : nullptr;
    if (!builtIn)
        return RemotePicture::Show(image, ResourceManager::EventItemIcon,
                                   fmt::format("icn_event_{:04}", mstItemId));
    RemotePicture::Forget(image);
    image.sprite = ResourceManager::LoadAsset(builtIn);
    image.SetEnabled(true);
}
