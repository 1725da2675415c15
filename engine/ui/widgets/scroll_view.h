// Moves a content that is larger than its window, which is the content's parent; put a Mask there. A finger drags it, and
// it glides on. Lists that snap or repeat derive from this.
#pragma once

#include "engine/scene/event.h"
#include "engine/ui/widgets/scroll_bar.h"

class ScrollView : public PointerTarget {
  public:
    enum class Movement {
        Unrestricted,
        Elastic,  // may be drawn over its end and springs back
        Clamped
    };

    FIELDS(ScrollView, PointerTarget,
        (Ref<Object>, content)
        (bool, horizontal)
        (bool, vertical, true)
        (Movement, movement, Movement::Elastic)
        (bool, inertia, true)
        (Ref<ScrollBar>, verticalBar)
        (bool, barsHide, true)       // while everything is in view
        (Ref<Object>, ornament)      // behind the content, which hides it by reaching it at rest
        (Ref<Object>, nothing)       // says that no entry is shown; a list that still waits for them is off
        (Event<bool>, onDragged))  // true as a finger takes the content along, false as it lets go

    Vec2 velocity;  // of the content, in points a second
    void StopMovement() { velocity = {}; }
    bool IsDragged() const { return isDragged_; }

    // Which part is in view: 0 is left and bottom, 1 right and top.
    Vec2 NormalizedPosition() const;
    void SetNormalizedPosition(Vec2 position);
    void ShowBars();  // with the ornament or the lack of entries; runs once everything is laid out
    void ScrollToTop() { SetNormalizedPosition({NormalizedPosition().x, 1}); }
    // For a content that hangs from its window's top, in points.
    float Offset() const { return content->AnchoredPosition().y; }
    void ScrollTo(float offset);  // or to the end, if that comes first

    int Handles() const override { return Drags | Wheel; }
    bool WantsDrag(Vec2 way) const override;
    void OnGrabbed(const Pointer&) override { StopMovement(); }
    void OnDragBegin(const Pointer&) override;
    void OnDrag(const Pointer&) override;
    void OnDragEnd(const Pointer&) override;
    void OnWheel(const Pointer&, Vec2 notches) override;
    void Start() override;
    void LateUpdate() override;

  private:
    const Object& Window() const;
    Box ContentBox() const;            // in the window's space, at least as large as it
    Vec2 Overshoot(Vec2 moved) const;  // the way back to the nearest allowed place
    void MoveBy(Vec2 way);
    void ShowOrnament();
    void Glide(float seconds);

    bool isDragged_ = false;
    Vec2 dragFrom_, contentFrom_;
    Vec2 lastPosition_;
};
ENUM_NAMES(ScrollView::Movement, Unrestricted, Elastic, Clamped)
