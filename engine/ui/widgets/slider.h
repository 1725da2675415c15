// Chooses a number between two others by a touch or a drag. Its event hears every real change, by code too.
#pragma once

#include "engine/scene/event.h"
#include "engine/ui/widgets/selectable.h"

class Slider : public Selectable {
    FIELDS(Slider, Selectable,
        (float, minimum)
        (float, maximum, 1)
        (float, value)
        (bool, wholeNumbers)
        (Ref<Image>, fill)       // shows the value as its fill amount
        (Ref<Object>, handle)    // moves along its parent
        (Event<float>, onChanged))

    void SetValue(float wanted, bool tells = true);
    void SetRange(float low, float high);
    float Part() const { return maximum > minimum ? (value - minimum) / (maximum - minimum) : 0; }

    int Handles() const override { return Presses | Drags; }
    void OnEnable() override;
    void OnPressed(const Pointer&) override;
    void OnDrag(const Pointer&) override;

  private:
    void Follow(const Pointer&);
    void Show();
};
