#include "engine/draw/painter.h"

#include <array>
#include <numbers>

#include "engine/draw/text_layout.h"

namespace {

Picture WhitePicture() {
    Picture white(2, 2);
    std::ranges::fill(white.pixels, 255);
    return white;
}

Box WholePixels(const Box& box) {
    const Vec2 low{std::round(box.min.x), std::round(box.min.y)};
    return {low, Vec2{std::round(box.Max().x), std::round(box.Max().y)} - low};
}

uint32_t PackBytes(float r, float g, float b, float a) {
    const auto byte = [](float value) { return uint32_t(std::clamp(value, 0.0f, 1.0f) * 255 + 0.5f); };
    return byte(r) | byte(g) << 8 | byte(b) << 16 | byte(a) << 24;
}

// One direction of a stretched frame: where its three parts lie in a length, and which parts of the picture they show.
struct Slices {
    float at[4], from[3], to[3];

    Slices(float length, int pixels, float first, float last, float pixelsPerPoint) {
        // A place too small for its border gets a narrower one.
        const float fit = std::min(1.0f, length * pixelsPerPoint / std::max(first + last, 0.001f));
        const float scale = fit / pixelsPerPoint, whole = float(std::max(pixels, 1));
        // The middle begins half a pixel late: stretched, its first pixel would draw the border's colour into it.
        const float margin = std::min(0.5f, (whole - first - last) / 2);
        const float parts[] = {0, first, first + margin, whole - last - margin, whole - last, whole};
        for (int i = 0; i < 3; i++) {
            from[i] = parts[i * 2] / whole;
            to[i] = parts[i * 2 + 1] / whole;
        }
        at[0] = 0;
        at[1] = first * scale;
        at[2] = length - last * scale;
        at[3] = length;
    }
};

uint32_t MixPacked(uint32_t a, uint32_t b, float t) {
    uint32_t mixed = 0;
    for (int shift = 0; shift < 32; shift += 8)
        mixed |= uint32_t(Lerp(float(a >> shift & 255), float(b >> shift & 255), t) + 0.5f) << shift;
    return mixed;
}

}  // namespace

Painter::Painter(Renderer* renderer) : renderer_(renderer), white_(WhitePicture()) {}

void Painter::Begin(const View& view) {
    view_ = {view.projection, WholePixels(view.viewport)};
    matrix = {};
    color = {};
    blend = Blend::Normal;
    clips_.clear();
    glyphs_.NextFrame();
}

void Painter::End() {
    if (renderer_) renderer_->Draw(view_, vertices_, indices_, batches_);
    batchCount_ += int(batches_.size());
    vertices_.clear();
    indices_.clear();
    batches_.clear();
}

void Painter::Clear(const Box& viewport, Color background) {
    if (renderer_) renderer_->Clear(WholePixels(viewport), background);
}

void Painter::PushClip(const Box& box) {
    const Vec3 right{matrix.m[0], matrix.m[1], matrix.m[2]}, up{matrix.m[4], matrix.m[5], matrix.m[6]};
    const Vec3 origin{matrix.m[12], matrix.m[13], matrix.m[14]};
    const Vec3 away = Cross(right, up);
    const float area = Dot(away, away);
    if (area == 0) {  // seen from the side: a plane that nothing is above
        clips_.insert(clips_.end(), 4, Plane{{}, -1});
        return;
    }
    const Vec3 alongX = Cross(up, away) * (1 / area), alongY = Cross(away, right) * (1 / area);
    const float x = Dot(alongX, origin), y = Dot(alongY, origin);
    clips_.push_back({alongX, -x - box.min.x});
    clips_.push_back({-alongX, x + box.Max().x});
    clips_.push_back({alongY, -y - box.min.y});
    clips_.push_back({-alongY, y + box.Max().y});
}

void Painter::PopClip() { clips_.resize(clips_.size() - 4); }

uint32_t Painter::Pack(Color tint) const {
    const Color c = tint * color;
    const float shown = std::clamp(c.a, 0.0f, 1.0f);
    return PackBytes(c.r * shown, c.g * shown, c.b * shown, blend == Blend::Add ? 0 : shown);
}

Painter::Region Painter::Use(const Texture& texture, float x, float y, float width, float height) {
    if (!renderer_) {
        if (batches_.empty()) batches_.push_back({});
        return {};
    }
    const Texture::Place& at = renderer_->Put(texture);
    const Blend rule = blend == Blend::Add ? Blend::Normal : blend;
    if (batches_.empty() || batches_.back().stack != at.stack || batches_.back().blend != rule)
        batches_.push_back({at.stack, rule, indices_.size(), 0});
    return {{(at.x + x) / at.pageWidth, (at.y + y) / at.pageHeight},
            {width / at.pageWidth, height / at.pageHeight},
            float(at.layer)};
}

Painter::Region Painter::Use(const Sprite& sprite) {
    return Use(sprite.texture ? *sprite.texture : white_, float(sprite.x), float(sprite.y),
               float(sprite.width), float(sprite.height));
}

void Painter::AddPolygon(std::span<const Vertex> corners) {
    if (!clips_.empty()) corners = Clipped(corners);
    if (corners.size() < 3) return;
    const auto first = uint32_t(vertices_.size());
    vertices_.insert(vertices_.end(), corners.begin(), corners.end());
    for (uint32_t i = 2; i < corners.size(); i++)
        indices_.insert(indices_.end(), {first, first + i - 1, first + i});
    batches_.back().indexCount += (corners.size() - 2) * 3;
}

// Cuts off what lies below each plane. The result stays good until the next call.
std::span<const Renderer::Vertex> Painter::Clipped(std::span<const Vertex> corners) {
    for (const Plane& plane : clips_) {
        const auto isAbove = [&](const Vertex& corner) { return plane.Above(corner.position) >= 0; };
        if (std::ranges::all_of(corners, isAbove)) continue;
        std::vector<Vertex>& cut = corners.data() == cut_[0].data() ? cut_[1] : cut_[0];
        cut.clear();
        for (size_t i = 0; i < corners.size(); i++) {
            const Vertex &a = corners[i], &b = corners[(i + 1) % corners.size()];
            const float heightA = plane.Above(a.position), heightB = plane.Above(b.position);
            if (heightA >= 0) cut.push_back(a);
            if ((heightA >= 0) == (heightB >= 0)) continue;
            const float t = heightA / (heightA - heightB);
            cut.push_back({Lerp(a.position, b.position, t), Lerp(a.uv, b.uv, t), a.layer,
                           MixPacked(a.color, b.color, t)});
        }
        corners = cut;
    }
    return corners;
}

void Painter::AddQuad(const Region& region, const Box& place, uint32_t packed) {
    const Vec2 low = place.min, high = place.Max();
    const Vec2 start = region.start, end = region.start + region.size;
    const Vertex corners[] = {
        {matrix.Point({low.x, low.y, 0}), {start.x, end.y}, region.layer, packed},
        {matrix.Point({low.x, high.y, 0}), start, region.layer, packed},
        {matrix.Point({high.x, high.y, 0}), {end.x, start.y}, region.layer, packed},
        {matrix.Point({high.x, low.y, 0}), end, region.layer, packed},
    };
    AddPolygon(corners);
}

void Painter::Draw(const Box& place, Color tint) {
    static const Sprite plain;
    Draw(plain, place, tint);
}

void Painter::Draw(const Sprite& sprite, const Box& place, Color tint) {
    AddQuad(Use(sprite), place, Pack(tint));
    if (record) Record(sprite.name, false, place, tint);
}

void Painter::DrawSliced(const Sprite& sprite, const Box& place, Color tint) {
    const Region region = Use(sprite);
    const uint32_t packed = Pack(tint);
    const Sides& border = sprite.border;
    const Slices across(place.size.x, sprite.width, border.left, border.right, sprite.pixelsPerPoint);
    const Slices down(place.size.y, sprite.height, border.top, border.bottom, sprite.pixelsPerPoint);
    for (int row = 0; row < 3; row++)
        for (int column = 0; column < 3; column++) {
            const Vec2 size{across.at[column + 1] - across.at[column], down.at[row + 1] - down.at[row]};
            if (size.x <= 0 || size.y <= 0) continue;
            const Vec2 upperLeft{place.min.x + across.at[column], place.Max().y - down.at[row]};
            const Vec2 start = region.At({across.from[column], down.from[row]});
            const Vec2 end = region.At({across.to[column], down.to[row]});
            AddQuad({start, end - start, region.layer}, {{upperLeft.x, upperLeft.y - size.y}, size}, packed);
        }
    if (record) Record(sprite.name, false, place, tint);
}

void Painter::Draw(const Sprite& sprite, const Box& place, const Fill& fill, Color tint) {
    const float amount = std::clamp(fill.amount, 0.0f, 1.0f);
    if (amount == 0) return;
    const Region region = Use(sprite);
    const uint32_t packed = Pack(tint);
    const auto corner = [&](Vec2 part) {  // from the lower left
        const Vec2 p = place.min + place.size * part;
        return Vertex{matrix.Point({p.x, p.y, 0}), region.At({part.x, 1 - part.y}), region.layer, packed};
    };
    Box shown{{0, 0}, {1, 1}};
    switch (fill.from) {
        case Fill::From::Left: shown.size.x = amount; break;
        case Fill::From::Right: shown = {{1 - amount, 0}, {amount, 1}}; break;
        case Fill::From::Bottom: shown.size.y = amount; break;
        case Fill::From::Top: shown = {{0, 1 - amount}, {1, amount}}; break;
        case Fill::From::Clockwise:
        case Fill::From::CounterClockwise: {
            const float side = fill.from == Fill::From::Clockwise ? 1 : -1;
            // The edge of the unit square, met by a ray that turns from the top.
            const auto edge = [&](float turn) {
                const float angle = turn * 2 * std::numbers::pi_v<float>;
                const Vec2 ray{std::sin(angle) * side, std::cos(angle)};
                return Vec2{0.5f, 0.5f} + ray * (0.5f / std::max(std::abs(ray.x), std::abs(ray.y)));
            };
            float from = 0;
            for (const float stop : {0.125f, 0.375f, 0.625f, 0.875f, 1.0f}) {
                const float to = std::min(stop, amount);
                const Vertex corners[] = {corner({0.5f, 0.5f}), corner(edge(from)), corner(edge(to))};
                AddPolygon(corners);
                if (amount <= stop) break;
                from = stop;
            }
            if (record) Record(sprite.name, false, place, tint);
            return;
        }
    }
    const Vec2 low = shown.min, high = shown.Max();
    const Vertex corners[] = {corner(low), corner({low.x, high.y}), corner(high), corner({high.x, low.y})};
    AddPolygon(corners);
    if (record) Record(sprite.name, false, {place.min + place.size * low, place.size * shown.size}, tint);
}

void Painter::DrawTriangles(const Sprite& sprite, std::span<const Corner> corners,
                            std::span<const uint16_t> indices) {
    const Region region = Use(sprite);
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
        std::array<Vertex, 3> triangle;
        for (int k = 0; k < 3; k++) {
            const Corner& corner = corners[indices[i + k]];
            triangle[k] = {matrix.Point(corner.position), region.At(corner.uv), region.layer,
                           Pack(corner.color)};
        }
        AddPolygon(triangle);
    }
    if (!record || corners.empty()) return;
    Vec2 low = corners[0].position.XY(), high = low;
    for (const Corner& corner : corners) {
        low = {std::min(low.x, corner.position.x), std::min(low.y, corner.position.y)};
        high = {std::max(high.x, corner.position.x), std::max(high.y, corner.position.y)};
    }
    Record(sprite.name, false, {low, high - low}, corners[0].color);
}

void Painter::Draw(const TextLayout& text, Vec2 upperLeft, Color tint) {
    if (record) Record(text.Shown(), true, text.Bounds(upperLeft), tint * text.Style().color);
    if (!renderer_) return;

    const Vec2 origin = view_.OnScreen(matrix.Point({upperLeft.x, upperLeft.y, 0}));
    const Vec2 alongX = view_.OnScreen(matrix.Point({upperLeft.x + 1, upperLeft.y, 0})) - origin;
    const Vec2 alongY = view_.OnScreen(matrix.Point({upperLeft.x, upperLeft.y + 1, 0})) - origin;
    const float scale = text.GlyphScale(alongY.Length());
    if (scale == 0) return;
    // Upright text that stands still is set on whole pixels, which keeps it sharp.
    const auto isSame = [&](float a, float b) { return std::abs(a - b) < 0.001f * scale; };
    const bool snaps =
        isSame(alongX.y, 0) && isSame(alongY.x, 0) && isSame(alongX.x, scale) && isSame(alongY.y, scale);
    const auto snapped = [&](Vec2 pen) {
        if (!snaps) return upperLeft + pen;
        const Vec2 pixel{std::round(origin.x) + std::round(pen.x * scale),
                         std::round(origin.y) + std::round(pen.y * scale)};
        return upperLeft + (pixel - origin) / scale;
    };
    const TextStyle& style = text.Style();
    const auto draw = [&](Vec2 offset, float outline, auto colorOf) {
        for (const TextLayout::Glyph& glyph : text.Glyphs()) {
            const GlyphCache::Image& image =
                glyphs_.Get(text.GetFont(), {glyph.id, glyph.bold, glyph.size * scale, outline * scale});
            if (!image.texture) continue;
            const Texture& picture = *image.texture;
            const Vec2 size{float(picture.Width()), float(picture.Height())};
            const Region region = Use(picture, 0, 0, size.x, size.y);
            AddQuad(region, {snapped(glyph.position + offset) + image.offset / scale, size / scale},
                    Pack(colorOf(glyph)));
        }
    };
    if (style.shadowColor.a > 0 && !(style.shadow == Vec2{}))
        draw(style.shadow, style.outline,
             [&](auto& glyph) { return style.shadowColor * Color{1, 1, 1, tint.a * glyph.color.a}; });
    if (style.outline > 0)
        draw({}, style.outline,
             [&](auto& glyph) { return style.outlineColor * Color{1, 1, 1, tint.a * glyph.color.a}; });
    draw({}, 0, [&](auto& glyph) { return glyph.color * tint; });
}

void Painter::Record(const std::string& what, bool isText, const Box& place, Color tint) {
    const Color shown = tint * color;
    if (shown.a <= 0) return;
    const Vec2 low = place.min, high = place.Max();
    const Vertex corners[] = {{matrix.Point({low.x, low.y, 0})},
                              {matrix.Point({low.x, high.y, 0})},
                              {matrix.Point({high.x, high.y, 0})},
                              {matrix.Point({high.x, low.y, 0})}};
    const std::span<const Vertex> visible = Clipped(corners);
    if (visible.empty()) return;
    Vec2 least = view_.OnScreen(visible[0].position), most = least;
    for (const Vertex& corner : visible) {
        const Vec2 p = view_.OnScreen(corner.position);
        least = {std::min(least.x, p.x), std::min(least.y, p.y)};
        most = {std::max(most.x, p.x), std::max(most.y, p.y)};
    }
    const Box onScreen = Box{least, most - least}.Intersection(view_.viewport);
    if (onScreen.size.x > 0 && onScreen.size.y > 0)
        record->push_back({what, isText, onScreen, shown, subject});
}
