// A row of cells that moves by one column at a time, with buttons that hide at its ends.
#pragma once

#include "game/ui/unopened/button_scroll.h"

class ListScroll : public ButtonScroll {
    FIELDS(ListScroll, ButtonScroll, )
    ACTIONS(ListScroll, LeftButtonClick, RightButtonClick, LeftLastButtonClick, RightLastButtonClick)

    static constexpr float step = 10;  // a frame

    void LeftButtonClick();
    void RightButtonClick();
    void LeftLastButtonClick() { MoveTo(0); }
    void RightLastButtonClick() { MoveTo(LastPage()); }

    // Whether there are more columns on that side; shows the button exactly then.
    bool checkListLeft();
    bool checkListRight();

    void LateUpdate() override;

  protected:
    void TurnAfterDrag(int page, int flick) override;
    virtual void Advance();  // one frame of a move

  private:
    int LastPage() const { return std::min(0, ColumnsBeyondView()); }
};
