// Talks to the graphics card: keeps textures there and draws batches of triangles. There is one, made once a window is
// open; only the Painter calls it. A texture that was drawn lives no longer than the renderer does.
#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/draw/atlas_page.h"
#include "engine/draw/texture.h"

// How a colour meets what is already there.
enum class Blend { Normal, Add, Multiply, Screen, Subtract };
ENUM_NAMES(Blend, Normal, Add, Multiply, Screen, Subtract)

// What a camera looks at, and where on the screen it shows it.
struct View {
    Mat4 projection;  // from the world to -1 ... 1
    Box viewport;     // in pixels, from the lower left

    Vec2 OnScreen(Vec3 world) const {  // in pixels
        return viewport.min + viewport.size * (projection.Project(world).XY() + Vec2{1, 1}) * 0.5f;
    }
};

class Renderer {
  public:
    struct Vertex {
        Vec3 position;  // in the world
        Vec2 uv;        // in the page
        float layer;
        uint32_t color;  // multiplied by its alpha
    };
    struct Batch {
        unsigned stack;
        Blend blend;
        size_t firstIndex, indexCount;
    };

    Renderer();
    ~Renderer();
    Renderer(const Renderer&) = delete;

    const Texture::Place& Put(const Texture& texture);  // sends it to the card if it is not there
    void Clear(const Box& viewport, Color color);
    void Draw(const View& view, std::span<const Vertex> vertices, std::span<const uint32_t> indices,
              std::span<const Batch> batches);

  private:
    friend class Texture;
    void Send(const Texture& texture);
    bool TakeRoom(int width, int height, Texture::Place& place);
    void AddPages();
    void Drop(const Texture::Place& place, int width);

    static inline Renderer* current_ = nullptr;
    unsigned program_ = 0, array_ = 0, vertices_ = 0, indices_ = 0;
    int projection_ = -1;
    unsigned sharedStack_ = 0;
    std::vector<AtlasPage> pages_;  // of the shared stack
};
