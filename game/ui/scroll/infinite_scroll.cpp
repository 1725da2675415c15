#include "game/ui/scroll/infinite_scroll.h"

#include <cmath>

#include "engine/base/text.h"
#include "engine/ui/widgets/scroll_view.h"

void InfiniteScroll::Start() {
    if (!isSetUp_) setUpItem();
}

void InfiniteScroll::setUpItem() {
    isSetUp_ = true;
    diffPreFramePosition = 0;
    currentItemNo = 0;
    if (auto* view = object().GetInParents<ScrollView>()) {
        view->horizontal = direction == Direction::Horizontal;
        view->vertical = direction == Direction::Vertical;
        view->content = &object();
    }
    if (!itemPrototype) return;
    itemPrototype->SetActive(false);

    std::vector<IInfiniteScrollSetup*> owners;
    for (Component* component : object().Components())
        if (auto* owner = dynamic_cast<IInfiniteScrollSetup*>(component)) owners.push_back(owner);
    for (int i = 0; i < instantiateItemCount; i++) {
        Object* item = CopyOf(*itemPrototype, &object());
        item->name = std::to_string(i);
        PlaceAt(*item, i);
        itemList.push_back(item);
        item->SetActive(true);
        for (IInfiniteScrollSetup* owner : owners) owner->OnUpdateItem(i, *item);
    }
    CreateActiveItemList();
    object().SetAnchoredPosition({});
    for (IInfiniteScrollSetup* owner : owners) owner->OnPostSetupItems();
}

void InfiniteScroll::UpdateSetting(int itemCount) {
    int slot = 0;
    for (const Ref<Object>& item : itemList) {
        if (item) {
            PlaceAt(*item, slot);
            item->SetActive(slot < itemCount);
        }
        slot++;
    }
    CreateActiveItemList();
    diffPreFramePosition = 0;
    currentItemNo = 0;
}

void InfiniteScroll::UpdateItem() {
    diffPreFramePosition = 0;
    currentItemNo = 0;
    object().SetAnchoredPosition({});
}

void InfiniteScroll::CreateActiveItemList() {
    itemActiveList.clear();
    for (const Ref<Object>& item : itemList)
        if (item && item->ActiveSelf()) itemActiveList.push_back(item);
}

int InfiniteScroll::Page() {
    const int count = static_cast<int>(itemList.size());
    if (count == 0 || itemScale() <= 0) return 0;
    const int row = static_cast<int>(std::lround(-anchoredPosition() / itemScale()));
    return (row % count + count) % count;
}

float InfiniteScroll::itemScale() {
    if (itemPrototype && _itemScale == -1)
        _itemScale = direction == Direction::Horizontal ? itemPrototype->Size().x : itemPrototype->Size().y;
    return _itemScale;
}

float InfiniteScroll::anchoredPosition() const {
    const Vec2 position = object().AnchoredPosition();
    return direction == Direction::Horizontal ? position.x : -position.y;
}

int InfiniteScroll::GetCenterObject() const {
    for (const Ref<Object>& item : itemList)
        if (item && std::abs(std::abs(item->AnchoredPosition().x) - std::abs(anchoredPosition())) < 100)
            return ToInt(item->name).value_or(0);
    return 0;
}

void InfiniteScroll::PlaceAt(Object& item, int slot) {
    const float way = static_cast<float>(slot) * itemScale();
    item.SetAnchoredPosition(direction == Direction::Horizontal ? Vec2{way, 0} : Vec2{0, -way});
}

void InfiniteScroll::LateUpdate() {
    const float size = itemScale();
    if (size <= 0) return;
    // A copy moves to the other end only after its row has left the view. If it moved earlier, it would go back and
    // forth in every frame, even in a list at rest.
    while (!itemList.empty() && anchoredPosition() - diffPreFramePosition <= -size) Recycle(true);
    while (!itemList.empty() && anchoredPosition() - diffPreFramePosition > 0) Recycle(false);
    const int page = Page();
    if (std::exchange(toldPage_, page) != page) onPageChanged(page);
}

void InfiniteScroll::Recycle(bool forward) {
    diffPreFramePosition += forward ? -itemScale() : itemScale();
    const auto moved = forward ? itemList.begin() : std::prev(itemList.end());
    itemList.splice(forward ? itemList.end() : itemList.begin(), itemList, moved);
    const int row = forward ? instantiateItemCount + currentItemNo++ : --currentItemNo;
    const Ref<Object> item = *moved;
    if (!item) return;
    PlaceAt(*item, row);
    onUpdateItem(row, *item);
}
