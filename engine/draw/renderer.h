// Talks to the graphics card: keeps textures there and draws batches of triangles. There is one, made once a window is
// open; only the Painter calls it. A texture that was drawn lives no longer than the renderer does.
#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <vector>

#include "engine/base/geometry.h"
#include "engine/draw/atlas_page.h"
#include "engine/draw/texture.h"

// How a colour meets what is already there. Opaque does not look at it, which is the cheapest.
enum class Blend { Normal, Add, Multiply, Screen, Subtract, Opaque };
ENUM_NAMES(Blend, Normal, Add, Multiply, Screen, Subtract, Opaque)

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
        uint32_t glow;   // added where the texture covers; its alpha is 0
    };
    struct Batch {
        unsigned stack;  // 0: plain colours
        Blend blend;
        size_t firstIndex, indexCount;
        bool shrinks;  // one of its pictures has more than two pixels for one of the screen
        bool glows;    // one of its vertices does
    };

    Renderer();
    ~Renderer();
    Renderer(const Renderer&) = delete;

    const Texture::Place& Put(const Texture& texture);  // sends it to the card if it is not there
    void Clear(const Box& viewport, Color color);
    void Draw(const View& view, std::span<const Vertex> vertices, std::span<const uint32_t> indices,
              std::span<const Batch> batches);
    // Into `picture` in the place of the screen, until this is called with none.
    void DrawInto(const Texture* picture);
    // What stands in a viewport of the screen: halved so many times, then smeared by `reach` pixels in each of the passes.
    void Blur(const Box& viewport, float reach, int passes, int halvings);

  private:
    friend class Texture;
    // A pixel pays only for what its batch needs.
    enum Shading { Plain, Textured, Shrunk, Glowing, Shadings };
    struct Program {
        unsigned id = 0;
        int projection = -1;
    };

    void Send(const Texture& texture);
    bool TakeRoom(int width, int height, Texture::Place& place);
    void AddPages();
    void Drop(const Texture::Place& place, int width);

    static inline Renderer* current_ = nullptr;
    Program programs_[Shadings];
    unsigned array_ = 0, vertices_ = 0, indices_ = 0;
    unsigned frame_ = 0;  // holds the picture that is drawn into
    const Texture* target_ = nullptr;
    std::unique_ptr<Texture> blurred_[2];
    unsigned sharedStack_ = 0;
    std::vector<AtlasPage> pages_;  // of the shared stack
};
