#include "game/ui/scroll/fixed_only_scroll_rect.h"

namespace {
constexpr float halfPage = FixedOnlyScrollRect::pageSize / 2;
constexpr float buttonStep = halfPage + 3;  // the pull to whole pages does the rest
}  // namespace

void FixedOnlyScrollRect::Awake() {
    FixedScrollRect::Awake();
    movement = Movement::Elastic;
}

float FixedOnlyScrollRect::AnchoredPosition() {
    const Vec2 position = Moved() ? Moved()->AnchoredPosition() : Vec2{};
    return horizontal ? -position.x : position.y;
}

void FixedOnlyScrollRect::SetAnchoredPosition(float position) {
    if (Moved()) Moved()->SetAnchoredPosition(horizontal ? Vec2{-position, 0} : Vec2{0, position});
}

float FixedOnlyScrollRect::RectSize() {
    const Vec2 size = Moved() ? Moved()->Size() : Vec2{};
    return horizontal ? size.x : size.y;
}

void FixedOnlyScrollRect::OnNextButtonClick() {
    if (enabled && _currentIndex < static_cast<int>(RectSize() / pageSize) - 1)
        SetAnchoredPosition(AnchoredPosition() + buttonStep);
}

void FixedOnlyScrollRect::OnBackButtonClick() {
    if (enabled && _currentIndex > 0) SetAnchoredPosition(AnchoredPosition() - buttonStep);
}

void FixedOnlyScrollRect::LateUpdate() {
    ScrollView::LateUpdate();
    const float position = AnchoredPosition();
    const bool isBeyondEnds = position < 0 || position > RectSize();  // comes back by itself
    if (MaySnap() && !isBeyondEnds) SnapToWhole(pageSize);
    const int page = PageAt(AnchoredPosition());
    if (page == _currentIndex) return;
    _currentIndex = page;
    onUpdateItem(page);
}

int FixedOnlyScrollRect::PageAt(float position) {
    if (position <= 0) return 0;
    return std::min(static_cast<int>((position + halfPage) / pageSize),
                    static_cast<int>(RectSize() / pageSize) - 1);
}
