#include "game/ui/scroll/fixed_scroll_rect.h"

#include "engine/base/log.h"
#include "engine/scene/game.h"

InfiniteScroll* FixedScrollRect::infinityScroll() {
    if (!_infinityScroll) _infinityScroll = object().GetInChildren<InfiniteScroll>();
    return _infinityScroll.Get();
}

Object* FixedScrollRect::Moved() {
    if (_rectTransform) return _rectTransform.Get();
    if (content) return content.Get();
    return object().Children().empty() ? nullptr : object().Children().front();
}

bool FixedScrollRect::IsHorizontal() {
    return infinityScroll() && infinityScroll()->direction == InfiniteScroll::Direction::Horizontal;
}

float FixedScrollRect::ItemSize() {
    return infinityScroll() ? std::max(0.0f, infinityScroll()->itemScale()) : 0;
}

float FixedScrollRect::AnchoredPosition() {
    const Vec2 position = Moved() ? Moved()->AnchoredPosition() : Vec2{};
    return IsHorizontal() ? position.x : -position.y;
}

void FixedScrollRect::SetAnchoredPosition(float position) {
    if (Moved()) Moved()->SetAnchoredPosition(IsHorizontal() ? Vec2{position, 0} : Vec2{0, -position});
}

float FixedScrollRect::Velocity() { return IsHorizontal() ? velocity.x : -velocity.y; }

// Just over half an item: the pull to whole items does the rest.
void FixedScrollRect::leftButtonClick() {
    if (enabled) SetAnchoredPosition(AnchoredPosition() + ItemSize() / 2 + 1);
}

void FixedScrollRect::rightButtonClick() {
    if (enabled) SetAnchoredPosition(AnchoredPosition() - ItemSize() / 2 - 1);
}

void FixedScrollRect::SetMovePage(int page) {
    if (!enabled) return;
    Log::Info("ページ移動:{}", page);
    SetAnchoredPosition(AnchoredPosition() - static_cast<float>(page - 1) * ItemSize());
}

Routine FixedScrollRect::Move(bool isLeft) {
    const float way = isLeft ? 1 : -1, step = ItemSize() / 10 + 1;
    const float start = AnchoredPosition(), half = ItemSize() / 2;
    isMoving_ = true;  // at few frames a second the pull to whole items would outweigh the steps
    while ((AnchoredPosition() - start) * way < half) {
        SetAnchoredPosition(AnchoredPosition() + step * way);
        co_await NextFrame();
    }
    isMoving_ = false;
}

void FixedScrollRect::LateUpdate() {
    ScrollView::LateUpdate();
    if (MaySnap()) SnapToWhole(ItemSize());
}

void FixedScrollRect::SnapToWhole(float size) {
    if (size <= 0) return;
    StopMovement();
    const float position = AnchoredPosition(), whole = std::round(position / size) * size;
    const float part = std::min(1.0f, POWER * Game::Current().DeltaTime());
    SetAnchoredPosition(std::abs(whole - position) < 1 ? whole : Lerp(position, whole, part));
}

int FixedScrollRect::centerIndex() {
    const float size = ItemSize();
    const int count = infinityScroll() ? static_cast<int>(infinityScroll()->itemList.size()) : 0;
    if (count == 0 || size <= 0) return 0;
    float position = AnchoredPosition();
    int middle = 2;  // the third item, when the first rests at the edge
    if (const float past = std::fmod(position, size); std::abs(past) > size / 2) {
        const float next = std::copysign(size, position);
        middle = next < 0 ? 3 : 1;
        position += Game::Current().DeltaTime() * (next - past) * POWER;
    }
    const int index = (middle - static_cast<int>(position / size)) % count;
    return index < 0 ? index + count : index;
}
