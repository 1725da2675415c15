#include "engine/draw/texture.h"

#include <algorithm>

#include "engine/draw/renderer.h"

// The renderer wants colours multiplied by their alpha. That is done here, where often a worker has the time.
Texture::Texture(Picture picture)
    : width_(picture.width), height_(picture.height), picture_(std::move(picture)) {
    for (uint8_t *pixel = picture_.pixels.data(), *end = pixel + picture_.pixels.size(); pixel != end;
         pixel += 4)
        if (const int alpha = pixel[3]; alpha != 255)
            for (int i = 0; i < 3; i++) pixel[i] = uint8_t((pixel[i] * alpha + 127) / 255);
}

// A picture with a longer side or more pixels gets a stack of its own. That costs a batch, which is little beside its
// pixels; in the shared stack a few of them would make it grow, and the frame in which it does is late.
bool Texture::IsSmall() const {
    constexpr int longest = 506, largest = 192 * 192;
    return std::max(width_, height_) <= longest && width_ * height_ <= largest;
}

const Texture* Texture::Half() const {
    if (half_ || picture_.pixels.empty() || !IsSmall() || width_ % 2 || height_ % 2) return half_.get();
    half_.reset(new Texture);
    half_->width_ = width_ / 2;
    half_->height_ = height_ / 2;
    Picture& half = half_->picture_ = Picture(half_->width_, half_->height_);
    for (int y = 0; y < half.height; y++)
        for (int x = 0; x < half.width; x++) {
            const uint8_t *above = picture_.At(2 * x, 2 * y), *below = picture_.At(2 * x, 2 * y + 1);
            for (int i = 0; i < 4; i++)
                half.At(x, y)[i] = uint8_t((above[i] + above[i + 4] + below[i] + below[i + 4] + 2) / 4);
        }
    return half_.get();
}

Texture::~Texture() {
    if (place_.stack && Renderer::current_) Renderer::current_->Drop(place_, width_);
}
