#include "game/ui/unopened/list_scroll.h"

#include <algorithm>

bool ListScroll::checkListLeft() {
    const bool hasMore = _viewPageNum < 0;
    setActiveLeftButton(hasMore);
    return hasMore;
}

bool ListScroll::checkListRight() {
    const bool hasMore = _viewPageNum > LastPage();
    setActiveRightButton(hasMore);
    return hasMore;
}

void ListScroll::LeftButtonClick() {
    if (checkListLeft()) MoveTo(_viewPageNum + 1);
}

void ListScroll::RightButtonClick() {
    if (checkListRight()) MoveTo(_viewPageNum - 1);
}

void ListScroll::TurnAfterDrag(int page, int flick) { MoveTo(std::clamp(page + flick, LastPage(), 0)); }

void ListScroll::LateUpdate() {
    ButtonScroll::LateUpdate();
    if (!_isButtonClose) {
        checkListLeft();
        checkListRight();
    }
    if (_isMove && !IsDragged()) Advance();
}

void ListScroll::Advance() {
    if (StepTowardsTarget(step)) StopMovement();
}
