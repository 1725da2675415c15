// A scroll view that turns whole pages of the design screen's width, such as the pages of a help dialog.
#pragma once

#include "game/ui/scroll/fixed_scroll_rect.h"

class FixedOnlyScrollRect : public FixedScrollRect {
    FIELDS(FixedOnlyScrollRect, FixedScrollRect,
        (Event<int>, onUpdateItem)   // the new page; the first one is not told at the start
        (float, ContentSize))  // kept for whoever builds the pages
    ACTIONS(FixedOnlyScrollRect, OnNextButtonClick, OnBackButtonClick)

    static constexpr float pageSize = 1136;

    // Rises as the player turns on.
    float AnchoredPosition() override;
    void SetAnchoredPosition(float position) override;
    float Velocity() override { return horizontal ? velocity.x : -velocity.y; }
    float RectSize();
    int Page() const { return _currentIndex; }

    void OnNextButtonClick();
    void OnBackButtonClick();

    void Awake() override;
    void LateUpdate() override;

  private:
    int PageAt(float position);

    int _currentIndex = 0;
};
