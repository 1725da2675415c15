#include "game/ui/unopened/button_scroll.h"

#include <algorithm>

#include "engine/ui/image.h"

void ButtonScroll::Awake() {
    GridScroll::Awake();
    if (!_isButtonClose) return;
    setActiveLeftButton(false);
    setActiveRightButton(false);
}

void ButtonScroll::setActiveLeftButton(bool active) {
    if (_leftButton) _leftButton->object().SetActive(active);
}

void ButtonScroll::setActiveRightButton(bool active) {
    if (_rightButton) _rightButton->object().SetActive(active);
}

std::vector<Image*> ButtonScroll::getContentChildList() const {
    std::vector<Image*> pictures;
    if (!content) return pictures;
    for (Object* child : content->Children())
        if (Image* picture = child->Get<Image>()) pictures.push_back(picture);
    return pictures;
}

int ButtonScroll::getOpenWidthContentCount() const {
    if (!_contentLayoutGroup || !content || _contentLayoutGroup->cellSize.x <= 0) return 0;
    const GridLayout& grid = *_contentLayoutGroup;
    const float room = object().Size().x - grid.margins.left - grid.margins.right;
    const bool isLastColumnShort = content->Children().size() % std::max(1, grid.rows) != 0;
    return static_cast<int>(room / grid.cellSize.x - (isLastColumnShort ? 1 : 0));
}

int ButtonScroll::PageOfLastColumn() const {
    if (!_contentLayoutGroup || !content) return 0;
    const int cells = static_cast<int>(content->Children().size());
    return getOpenWidthContentCount() - cells / std::max(1, _contentLayoutGroup->rows);
}

void ButtonScroll::setActiveContentBackground(bool active) {
    if (Image* ground = Get<Image>()) ground->color.a = active ? 1 : 0;
}

void ButtonScroll::setContentLayoutGroup(Sides margins, Vec2 cellSize, Vec2 spacing, int rows) {
    if (!_contentLayoutGroup) return;
    _contentLayoutGroup->margins = margins;
    _contentLayoutGroup->cellSize = cellSize;
    _contentLayoutGroup->spacing = spacing;
    _contentLayoutGroup->rows = rows;
}
