// Lights that flicker on and off: alpha runs through a row of levels, one tween a step.
#pragma once

#include <span>
#include <vector>

#include "engine/scene/tween.h"

class Image;

struct FlickerStep {
    float level, seconds;
};

// The first step only says where it begins.
void Flicker(Object& object, std::span<const FlickerStep> steps, float delay, Callback<float> show);

// An image with a canvas group fades together with what stands on it, such as a button with its text.
void SetAlpha(Image& image, float alpha);
void SetAlpha(const std::vector<Ref<Image>>& images, float alpha);
