// A piece of a texture that can be drawn. Shared as `std::shared_ptr<const Sprite>`; a sheet gives many of them.
#pragma once

#include <memory>
#include <string>

#include "engine/base/geometry.h"
#include "engine/draw/texture.h"

// Widths of the four sides of a frame.
struct Sides {
    float left = 0, bottom = 0, right = 0, top = 0;

    static const TypeInfo& Type() { return geometry_detail::FloatsType<Sides, 4>("Sides"); }
    bool operator==(const Sides&) const = default;
    Sides operator*(float s) const { return {left * s, bottom * s, right * s, top * s}; }
};

struct Sprite {
    std::string name;
    std::shared_ptr<const Texture> texture;
    int x = 0, y = 0, width = 0, height = 0;  // in pixels, from the texture's upper left corner
    Vec2 pivot{0.5f, 0.5f};                   // from the lower left, as parts of the size
    Sides border;                             // in pixels: what keeps its width when the sprite is stretched
    float pixelsPerPoint = 2;

    Sprite() = default;
    Sprite(std::string name, std::shared_ptr<const Texture> whole)
        : name(std::move(name)),
          texture(std::move(whole)),
          width(texture->Width()),
          height(texture->Height()) {}

    Vec2 Size() const { return Vec2{float(width), float(height)} / pixelsPerPoint; }  // in points
};
