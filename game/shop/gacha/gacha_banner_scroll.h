// The draw screen's list of banners, one for each gacha. It scrolls only when they are more than it shows.
#pragma once

#include "engine/ui/image.h"
#include "game/ui/scroll/fixed_scroll_rect.h"

class GachaBannerManager : public Component {
    FIELDS(GachaBannerManager, Component,
        (Ref<Image>, _picture)
        (Ref<Object>, _chosen))
    ACTIONS(GachaBannerManager, bannerButtonClick)

    int _index = 0;
    Callback<int, SpritePtr> _onClick;  // no picture when it could not be had

    void setGachaBanner(int index, const std::string& name);
    void bannerButtonClick();

  private:
    bool isWaiting_ = false;
};

class GachaBannerScroll : public Component, public IInfiniteScrollSetup {
    FIELDS(GachaBannerScroll, Component,
        (Ref<FixedScrollRect>, _fixedScrollRect))

    static constexpr int BASE_IN_COUNT = 5;

    // The same names leave it as it is, wherever the player has scrolled to.
    void Setup(std::vector<std::string> names, Callback<int, SpritePtr> onClick);
    void Choose(int index);

    void Awake() override;
    void OnUpdateItem(int itemCount, Object& item) override;
    void OnPostSetupItems() override;

  private:
    int Count() const { return static_cast<int>(_gachaBannerNameList.size()); }

    std::vector<std::string> _gachaBannerNameList;
    Callback<int, SpritePtr> onClick_;
    int chosen_ = 0;
};
