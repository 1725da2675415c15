#include "engine/ui/widgets/scroll_bar.h"

void ScrollBar::Show(float position, float part) {
    part = std::clamp(part, smallest, 1.0f);
    position = std::clamp(position, 0.0f, 1.0f);
    if (position == position_ && part == part_) return;
    position_ = position;
    part_ = part;
    if (!handle) return;
    Rect rect = handle->GetRect();
    const float low = position * (1 - part);
    (vertical ? rect.anchorMin.y : rect.anchorMin.x) = low;
    (vertical ? rect.anchorMax.y : rect.anchorMax.x) = low + part;
    handle->SetRect(rect);
}

float ScrollBar::Along(const Pointer& pointer) const {
    const Object& track = handle && handle->Parent() ? *handle->Parent() : object();
    const Box box = track.Bounds();
    const Vec2 way = pointer.In(track) - box.min;
    return vertical ? way.y / std::max(1.0f, box.size.y) : way.x / std::max(1.0f, box.size.x);
}

void ScrollBar::OnPressed(const Pointer& pointer) {
    Selectable::OnPressed(pointer);
    const float low = position_ * (1 - part_), at = Along(pointer);
    grip_ = at >= low && at <= low + part_ ? at - low : part_ / 2;
    OnDrag(pointer);
}

void ScrollBar::OnDrag(const Pointer& pointer) {
    if (IsInteractable() && part_ < 1)
        onChanged(std::clamp((Along(pointer) - grip_) / (1 - part_), 0.0f, 1.0f));
}
