// Tells of a quick sideways stroke over its object, or over anything below it that does not drag itself.
#pragma once

#include "engine/scene/event.h"
#include "engine/ui/pointer_target.h"

class FlickArea : public PointerTarget {
    FIELDS(FlickArea, PointerTarget,
        (Event<>, onFlickLeft)
        (Event<>, onFlickRight))

    static constexpr double FLICK_TIME = 0.5;    // a flick takes less
    static constexpr float FLICK_DISTANCE = 50;  // and goes further, in points

    int Handles() const override { return Drags; }
    void OnDragBegin(const Pointer& pointer) override;
    void OnDragEnd(const Pointer& pointer) override;

  private:
    double _beginTime = 0;
    float _beginX = 0;
};
