// A scroll view over a grid, one row of cells or a few, that turns by whole columns.
#pragma once

#include "engine/ui/layout.h"
#include "engine/ui/widgets/scroll_view.h"

class GridScroll : public ScrollView {
    FIELDS(GridScroll, ScrollView, (Ref<GridLayout>, _contentLayoutGroup))

    void Awake() override;
    void OnDragBegin(const Pointer& pointer) override;
    void OnDrag(const Pointer& pointer) override;
    void OnDragEnd(const Pointer& pointer) override;

  protected:
    // Nearest page; -1 or 1 for a flick that stayed on its page.
    virtual void TurnAfterDrag(int page, int flick) = 0;

    void MoveTo(int page);
    bool StepTowardsTarget(float step);  // true when it has arrived
    float ContentX() const { return content ? content->AnchoredPosition().x : 0; }
    void SetContentX(float x);

    float _pageWidth = 0;
    int _viewPageNum = 0;  // at rest the content stands at so many page widths; later columns are negative
    float _targetPosX = 0;
    bool _isMove = false;

  private:
    float lastDrag_ = 0;  // how far the finger went last, in points
};
