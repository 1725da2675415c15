#include "engine/draw/texture.h"

#include "engine/draw/renderer.h"

Texture::Texture(Picture picture)
    : width_(picture.width), height_(picture.height), picture_(std::move(picture)) {}

Texture::~Texture() {
    if (place_.stack && Renderer::current_) Renderer::current_->Drop(place_, width_);
}
