// A scroll view over a grid, one row of cells or a few, that turns by whole columns. What is common to the list and the
// carousel that derive from it: the pages, the two buttons and the looks.
#pragma once

#include "engine/ui/layout.h"
#include "engine/ui/widgets/button.h"
#include "engine/ui/widgets/scroll_view.h"

class GridScroll : public ScrollView {
    FIELDS(GridScroll, ScrollView,
        (Ref<GridLayout>, _contentLayoutGroup)
        (Ref<Button>, _leftButton)
        (Ref<Button>, _rightButton)
        (bool, _isButtonClose))  // no buttons

    virtual void setActiveLeftButton(bool active);
    virtual void setActiveRightButton(bool active);
    std::vector<Image*> getContentChildList() const;
    int getOpenWidthContentCount() const;  // whole cells across the view

    void setOpenScreenSize(float width, float height) { object().SetSize({width, height}); }
    void setActiveContentBackground(bool active);  // the own picture
    void setContentLayoutGroup(Sides margins, Vec2 cellSize, Vec2 spacing, int rows);

    void Awake() override;
    void OnDragBegin(const Pointer& pointer) override;
    void OnDrag(const Pointer& pointer) override;
    void OnDragEnd(const Pointer& pointer) override;

  protected:
    virtual void TurnAfterDrag(int page,
                               int flick) = 0;  // nearest page; -1 or 1 for a flick that stayed on its page

    int ColumnsBeyondView() const;  // 0 or negative: the page on which the last column is in view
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
