#include "game/ui/scroll/fixed_only_scroll_rect.h"

#include "engine/scene/game.h"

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
    const bool snaps = MaySnap();
    if (snaps) Snap();
    const int page = PageAt(snaps ? std::abs(AnchoredPosition()) : AnchoredPosition());
    if (page == _currentIndex) return;
    _currentIndex = page;
    onUpdateItem(page);
}

void FixedOnlyScrollRect::Snap() {
    const float position = AnchoredPosition(), past = std::floor(std::fmod(position, pageSize));
    const float part = std::min(1.0f, POWER * Game::Current().DeltaTime());
    if (std::abs(past) > halfPage) {
        if (position <= RectSize()) SetAnchoredPosition(position + (pageSize - past) * part);
    } else if (position >= 0)
        SetAnchoredPosition(position - past * part);
}

int FixedOnlyScrollRect::PageAt(float position) {
    if (position <= 0) return 0;
    return std::min(static_cast<int>((position + halfPage) / pageSize),
                    static_cast<int>(RectSize() / pageSize) - 1);
}
