// A scroll view over an endless list that comes to rest on whole items, with buttons to the neighbours. Switched off, as
// for a list too short to scroll, it neither snaps nor obeys its buttons. Leave its movement unrestricted.
#pragma once

#include "engine/scene/routine.h"
#include "engine/ui/widgets/scroll_view.h"
#include "game/ui/scroll/infinite_scroll.h"

class FixedScrollRect : public ScrollView {
    FIELDS(FixedScrollRect, ScrollView,
        (Ref<InfiniteScroll>, _infinityScroll)   // the first one below, when not set
        (Ref<Object>, _rectTransform))  // the content, when not set
    ACTIONS(FixedScrollRect, leftButtonClick, rightButtonClick, SetMovePage)

    static constexpr float POWER = 10;         // of the pull to a whole item, per second
    static constexpr float fastestSnap = 200;  // what glides faster is left alone, in points a second

    InfiniteScroll* infinityScroll();
    // The middle one of five copies in view; where one fills the view, ask the list's Page().
    int centerIndex();

    // Along the list; falls as the player scrolls on.
    virtual float AnchoredPosition();
    virtual void SetAnchoredPosition(float position);
    virtual float Velocity();

    void leftButtonClick() { Turn(ItemSize(), 1); }
    void rightButtonClick() { Turn(ItemSize(), -1); }
    void SetMovePage(int page);
    Routine Move(bool isLeft);  // not called yet; ignored while another one runs

    void LateUpdate() override;

  protected:
    bool MaySnap() { return !isMoving_ && !IsDragged() && std::abs(Velocity()) <= fastestSnap; }
    void SnapToWhole(float size);
    void Turn(float size, float way);  // by just over half an item: the pull to whole items does the rest
    Object* Moved();

  private:
    bool IsHorizontal();
    float NearestWhole(float size);
    float ItemSize();  // 0 when there is nothing to snap to

    bool isMoving_ = false;
};
