#include "game/ui/scroll/grid_scroll.h"

#include <cmath>

#include "engine/scene/game.h"

void GridScroll::Awake() {
    ScrollView::Awake();
    if (_contentLayoutGroup) _pageWidth = _contentLayoutGroup->cellSize.x + _contentLayoutGroup->spacing.x;
}

void GridScroll::SetContentX(float x) {
    if (content) content->SetAnchoredPosition({x, content->AnchoredPosition().y});
}

void GridScroll::MoveTo(int page) {
    _viewPageNum = page;
    _targetPosX = _pageWidth * static_cast<float>(page);
    _isMove = true;
}

bool GridScroll::StepTowardsTarget(float step) {
    const float way = _targetPosX - ContentX();
    const bool arrives = std::abs(way) < step;
    SetContentX(arrives ? _targetPosX : ContentX() + std::copysign(step, way));
    if (arrives) _isMove = false;
    return arrives;
}

void GridScroll::OnDragBegin(const Pointer& pointer) {
    ScrollView::OnDragBegin(pointer);
    recent_ = 0;
}

void GridScroll::OnDrag(const Pointer& pointer) {
    ScrollView::OnDrag(pointer);
    AddMovement(pointer.movement.x);
}

void GridScroll::AddMovement(float movement) {
    constexpr double memory = 0.05;  // seconds
    const double now = Game::Current().RealTime();
    recent_ = recent_ * static_cast<float>(std::exp((movedAt_ - now) / memory)) + movement;
    movedAt_ = now;
}

void GridScroll::OnDragEnd(const Pointer& pointer) {
    ScrollView::OnDragEnd(pointer);
    StopMovement();
    if (_pageWidth <= 0) return;
    const int page = static_cast<int>(std::nearbyint(ContentX() / _pageWidth));
    constexpr float tremble = 3;  // points that a finger moves without meaning to
    AddMovement(0);               // the time since the last movement counts too
    const bool isFlick = page == _viewPageNum && std::abs(recent_) >= tremble;
    TurnAfterDrag(page, isFlick ? (recent_ > 0 ? 1 : -1) : 0);
}
