#include "game/shop/gacha/gacha_banner_scroll.h"

#include "game/assets/remote_picture.h"

void GachaBannerManager::setGachaBanner(int index, const std::string& name) {
    _index = index;
    _picture->sprite = {};
    isWaiting_ = true;
    const Callback<> settled{this, [this] { isWaiting_ = false; }};
    RemotePicture::Show(*_picture, ResourceManager::GachaBanner, name, RemotePicture::Hide, settled, settled);
}

void GachaBannerManager::bannerButtonClick() {
    if (!isWaiting_) _onClick(_index, _picture->sprite);
}

void GachaBannerScroll::Awake() {
    Get<InfiniteScroll>()->onUpdateItem.Add(this, [this](int row, Object& item) { OnUpdateItem(row, item); });
}

void GachaBannerScroll::Setup(std::vector<std::string> names, Callback<int, SpritePtr> onClick) {
    if (names == _gachaBannerNameList) return;
    _gachaBannerNameList = std::move(names);
    onClick_ = std::move(onClick);
    _fixedScrollRect->SetEnabled(Count() > BASE_IN_COUNT);
    object().Parent()->SetActive(true);
    InfiniteScroll& list = *Get<InfiniteScroll>();
    for (const Ref<Object>& item : list.itemList) item->DestroyNow();
    list.ClearItemList();
    list.instantiateItemCount = Count();
    list.setUpItem();
}

void GachaBannerScroll::OnPostSetupItems() {
    object().SetSize({object().Size().x, Get<InfiniteScroll>()->itemScale() * static_cast<float>(Count())});
}

void GachaBannerScroll::OnUpdateItem(int itemCount, Object& item) {
    const int index = (itemCount % Count() + Count()) % Count();
    auto& banner = *item.Get<GachaBannerManager>();
    banner._onClick = onClick_;
    banner._chosen->SetActive(index == chosen_);
    banner.setGachaBanner(index, _gachaBannerNameList[index]);
}

void GachaBannerScroll::Choose(int index) {
    chosen_ = index;
    for (auto* banner : object().GetAllInChildren<GachaBannerManager>())
        banner->_chosen->SetActive(banner->_index == index);
}
