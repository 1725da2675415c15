// What everything that can be seen draws itself with. Set `matrix`, `color` and `blend`, then draw; things drawn with the
// same blend from shared texture pages go to the card together, and clipping costs nothing extra.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/draw/glyph_cache.h"
#include "engine/draw/renderer.h"
#include "engine/draw/sprite.h"

class Object;
class TextLayout;

// How much of a picture is shown, such as of a gauge.
struct Fill {
    enum class From {
        Left,
        Right,
        Bottom,
        Top,
        Clockwise,
        CounterClockwise
    };  // the last two begin at the top
    From from = From::Left;
    float amount = 1;
};
ENUM_NAMES(Fill::From, Left, Right, Bottom, Top, Clockwise, CounterClockwise)

class Painter {
  public:
    // What was drawn, for tests of what a person would see. Nothing that is transparent or clipped away is listed.
    struct Drawn {
        std::string what;  // the sprite's name, or the text
        bool isText = false;
        Box place;  // the part that shows, in pixels from the lower left of the screen
        Color color;
        const Object* subject = nullptr;  // to compare with objects that still stand
    };
    struct Corner {
        Vec3 position;
        Vec2 uv;  // 0 ... 1 from the upper left of the sprite
        Color color;
    };

    // Without a renderer it only keeps the record.
    explicit Painter(Renderer* renderer = nullptr);

    void Begin(const View& view);
    void End();
    void Clear(const Box& viewport, Color color);

    Mat4 matrix;  // from the space of what is drawn to the world
    Color color;  // multiplied into everything
    Blend blend = Blend::Normal;

    // Until it is taken back, nothing shows outside `box`, which lies in the present `matrix` and turns with it.
    void PushClip(const Box& box);
    void PopClip();

    void Draw(const Box& place, Color tint);  // one colour
    void Draw(const Sprite& sprite, const Box& place, Color tint = {});
    void Draw(const Sprite& sprite, const Box& place, const Fill& fill, Color tint = {});
    void DrawSliced(const Sprite& sprite, const Box& place, Color tint = {});  // its border keeps its width
    void Draw(const TextLayout& text, Vec2 upperLeft, Color tint = {});
    void DrawTriangles(const Sprite& sprite, std::span<const Corner> corners,
                       std::span<const uint16_t> indices);

    std::vector<Drawn>* record = nullptr;
    const Object* subject = nullptr;  // whose picture is being drawn, for the record
    int BatchCount() const { return batchCount_; }  // since the painter was made

  private:
    struct Plane {
        Vec3 normal;
        float distance = 0;
        float Above(Vec3 p) const { return Dot(normal, p) + distance; }
    };
    using Vertex = Renderer::Vertex;

    // A part of a texture, as the corners of polygons need it.
    struct Region {
        Vec2 start, size;
        float layer = 0;
        Vec2 At(Vec2 part) const { return start + size * part; }
    };

    Region Use(const Texture& texture, float x, float y, float width, float height);
    Region Use(const Sprite& sprite);
    void AddQuad(const Region& region, const Box& place, uint32_t packed);
    void AddPolygon(std::span<const Vertex> corners);
    std::span<const Vertex> Clipped(std::span<const Vertex> corners);
    uint32_t Pack(Color tint) const;
    void Record(const std::string& what, bool isText, const Box& place, Color tint);

    Renderer* renderer_;
    GlyphCache glyphs_;
    Texture white_;
    View view_;
    std::vector<Plane> clips_;  // four for each box
    std::vector<Vertex> cut_[2];
    std::vector<Vertex> vertices_;
    std::vector<uint32_t> indices_;
    std::vector<Renderer::Batch> batches_;
    int batchCount_ = 0;
};
