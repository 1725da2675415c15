#include "game/ui/scroll/grid_scroll.h"

#include <cmath>

void GridScroll::Awake() {
    ScrollView::Awake();
    if (_contentLayoutGroup) _pageWidth = _contentLayoutGroup->cellSize.x + _contentLayoutGroup->spacing.x;
    if (!_isButtonClose) return;
    setActiveLeftButton(false);
    setActiveRightButton(false);
}

void GridScroll::setActiveLeftButton(bool active) {
    if (_leftButton) _leftButton->object().SetActive(active);
}

void GridScroll::setActiveRightButton(bool active) {
    if (_rightButton) _rightButton->object().SetActive(active);
}

std::vector<Image*> GridScroll::getContentChildList() const {
    std::vector<Image*> pictures;
    if (!content) return pictures;
    for (Object* child : content->Children())
        if (Image* picture = child->Get<Image>()) pictures.push_back(picture);
    return pictures;
}

int GridScroll::getOpenWidthContentCount() const {
    if (!_contentLayoutGroup || !content || _contentLayoutGroup->cellSize.x <= 0) return 0;
    const GridLayout& grid = *_contentLayoutGroup;
    const float room = object().Size().x - grid.margins.left - grid.margins.right;
    const bool isLastColumnShort = content->Children().size() % std::max(1, grid.rows) != 0;
    return static_cast<int>(room / grid.cellSize.x - (isLastColumnShort ? 1 : 0));
}

int GridScroll::ColumnsBeyondView() const {
    if (!_contentLayoutGroup || !content) return 0;
    const int cells = static_cast<int>(content->Children().size());
    return getOpenWidthContentCount() - cells / std::max(1, _contentLayoutGroup->rows);
}

void GridScroll::setActiveContentBackground(bool active) {
    if (Image* ground = Get<Image>()) ground->color.a = active ? 1 : 0;
}

void GridScroll::setContentLayoutGroup(Sides margins, Vec2 cellSize, Vec2 spacing, int rows) {
    if (!_contentLayoutGroup) return;
    _contentLayoutGroup->margins = margins;
    _contentLayoutGroup->cellSize = cellSize;
    _contentLayoutGroup->spacing = spacing;
    _contentLayoutGroup->rows = rows;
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
    lastDrag_ = 0;
}

void GridScroll::OnDrag(const Pointer& pointer) {
    ScrollView::OnDrag(pointer);
    lastDrag_ = pointer.movement.x;
}

void GridScroll::OnDragEnd(const Pointer& pointer) {
    ScrollView::OnDragEnd(pointer);
    StopMovement();
    if (_pageWidth <= 0) return;
    const int page = static_cast<int>(std::nearbyint(ContentX() / _pageWidth));
    const bool isFlick = page == _viewPageNum && std::abs(lastDrag_) >= 1;
    TurnAfterDrag(page, isFlick ? (lastDrag_ > 0 ? 1 : -1) : 0);
}
