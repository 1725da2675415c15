// Stands beside a scroll view and brings it to rest on one of the content's children: the nearest after a drag, or the one
// that is asked for.
#pragma once

#include "engine/ui/widgets/scroll_view.h"

class ScrollSnapSelector : public Component {
    FIELDS(ScrollSnapSelector, Component,
        (float, _strength, 10)      // of the pull, per second
        (float, _perPageValue, 1))  // from the first child to the last, as a part of the whole way
    ACTIONS(ScrollSnapSelector, OnCenter)

    static constexpr int Order = 100;                       // after the view has moved
    static constexpr float SLEEP_MOVE_THRESHOLD = 2.5e-7f;  // squared; nearer than this, it has arrived

    int CurrentIndex = 0;  // the child on which the view rests, or to which it moves

    void OnCenter(int index);
    void UpdateIndex();  // from where the view is
    Vec2 GetSnapPosition(int index) const;

    void Start() override;
    void LateUpdate() override;

  private:
    int ChildCount() const;
    float PerPage() const;

    Ref<ScrollView> _scrollRect;
    Vec2 _targetPosition;
    bool _isLerp = false;
};
