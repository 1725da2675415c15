#include "engine/ui/widgets/slider.h"

void Slider::SetValue(float wanted, bool tells) {
    wanted = std::clamp(wholeNumbers ? std::round(wanted) : wanted, minimum, std::max(minimum, maximum));
    if (std::exchange(value, wanted) == wanted) return;
    Show();
    if (tells) onChanged(value);
}

void Slider::SetRange(float low, float high) {
    minimum = low;
    maximum = high;
    SetValue(value);
    Show();
}

void Slider::OnEnable() {
    Selectable::OnEnable();
    SetValue(value, false);
    Show();
}

void Slider::Show() {
    if (fill) fill->fillAmount = Part();
    if (!handle) return;
    Rect rect = handle->GetRect();
    (vertical ? rect.anchorMin.y : rect.anchorMin.x) = Part();
    (vertical ? rect.anchorMax.y : rect.anchorMax.x) = Part();
    handle->SetRect(rect);
}

void Slider::Follow(const Pointer& pointer) {
    if (!IsInteractable()) return;
    const Object& track = handle && handle->Parent() ? *handle->Parent() : object();
    const Box box = track.Bounds();
    const Vec2 way = pointer.In(track) - box.min;
    const float length = vertical ? box.size.y : box.size.x;
    if (length > 0)
        SetValue(Lerp(minimum, maximum, std::clamp((vertical ? way.y : way.x) / length, 0.0f, 1.0f)));
}

void Slider::OnPressed(const Pointer& pointer) {
    Selectable::OnPressed(pointer);
    Follow(pointer);
}

void Slider::OnDrag(const Pointer& pointer) { Follow(pointer); }
