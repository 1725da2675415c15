#include "game/ui/scroll/scroll_snap_selector.h"

#include <cmath>

#include "engine/scene/game.h"

void ScrollSnapSelector::Start() {
    _scrollRect = Get<ScrollView>();
    if (!_scrollRect) return;
    _scrollRect->onDragged.Add(this, [this](bool isDragging) {
        if (isDragging) return;
        UpdateIndex();
        OnCenter(CurrentIndex);
    });
}

int ScrollSnapSelector::ChildCount() const {
    return _scrollRect && _scrollRect->content ? static_cast<int>(_scrollRect->content->Children().size())
                                               : 0;
}

float ScrollSnapSelector::PerPage() const {
    return ChildCount() > 1 ? _perPageValue / static_cast<float>(ChildCount() - 1) : 0;
}

void ScrollSnapSelector::OnCenter(int index) {
    CurrentIndex = index < 0 ? 0 : std::min(index, ChildCount() - 1);
    if (!_scrollRect) return;
    _scrollRect->StopMovement();
    _targetPosition = GetSnapPosition(CurrentIndex);
    _isLerp = true;
}

void ScrollSnapSelector::UpdateIndex() {
    if (ChildCount() < 1) return;
    const Vec2 now = _scrollRect->NormalizedPosition();
    const float way = _scrollRect->horizontal ? now.x : _scrollRect->vertical ? now.y : 0;
    const float index = PerPage() > 0 ? std::nearbyint(way / PerPage()) : 0;
    CurrentIndex = std::clamp(static_cast<int>(index), 0, ChildCount() - 1);
}

Vec2 ScrollSnapSelector::GetSnapPosition(int index) const {
    if (!_scrollRect) return {};
    Vec2 position = _scrollRect->NormalizedPosition();
    if (ChildCount() > 0 && _scrollRect->horizontal) position.x = PerPage() * static_cast<float>(index);
    if (ChildCount() > 0 && _scrollRect->vertical) position.y = PerPage() * static_cast<float>(index);
    return {std::clamp(position.x, 0.0f, 1.0f), position.y};
}

void ScrollSnapSelector::LateUpdate() {
    if (!_isLerp || !_scrollRect || _scrollRect->IsDragged()) return;
    const float part = std::min(1.0f, _strength * Game::Current().DeltaTime());
    const Vec2 now = Lerp(_scrollRect->NormalizedPosition(), _targetPosition, part),
               left = _targetPosition - now;
    _isLerp = left.x * left.x + left.y * left.y >= SLEEP_MOVE_THRESHOLD;
    _scrollRect->SetNormalizedPosition(_isLerp ? now : _targetPosition);
}
