#include "game/ui/frame/flicker.h"

#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"

void Flicker(Object& object, std::span<const FlickerStep> steps, float delay, Callback<float> show) {
    for (size_t i = 1; i < steps.size(); i++) {
        Tween::Value(object, steps[i - 1].level, steps[i].level, steps[i].seconds, show).Delay(delay);
        delay += steps[i].seconds;
    }
}

void SetAlpha(Image& image, float alpha) {
    if (CanvasGroup* group = image.Get<CanvasGroup>())
        group->alpha = alpha;
    else
        image.color.a = alpha;
}

void SetAlpha(const std::vector<Ref<Image>>& images, float alpha) {
    for (const Ref<Image>& image : images)
        if (image) SetAlpha(*image, alpha);
}
