// A grid that turns by whole columns with a button on either side, and whose looks may be set: what is common to the list
// and the carousel that derive from it.
#pragma once

#include "engine/ui/widgets/button.h"
#include "game/ui/scroll/grid_scroll.h"

class ButtonScroll : public GridScroll {
    FIELDS(ButtonScroll, GridScroll,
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

  protected:
    int ColumnsBeyondView() const;  // 0 or negative: the page on which the last column is in view
};
