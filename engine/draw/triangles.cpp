#include "engine/draw/triangles.h"

#include <algorithm>

namespace {

uint32_t MixPacked(uint32_t a, uint32_t b, float t) {
    uint32_t mixed = 0;
    for (int shift = 0; shift < 32; shift += 8)
        mixed |= uint32_t(Lerp(float(a >> shift & 255), float(b >> shift & 255), t) + 0.5f) << shift;
    return mixed;
}

}  // namespace

Triangles::Region Triangles::Use(const Texture& texture, const Box& part, Blend blend) {
    if (!renderer_) {
        if (batches_.empty()) batches_.push_back({});
        return {};
    }
    const Texture::Place& at = renderer_->Put(texture);
    const Blend rule = blend == Blend::Add ? Blend::Normal : blend;
    if (batches_.empty() || batches_.back().stack != at.stack || batches_.back().blend != rule)
        batches_.push_back({at.stack, rule, indices_.size(), 0});
    const Vec2 page{at.pageWidth, at.pageHeight};
    const auto inPage = [&](Vec2 v) { return Vec2{v.x / page.x, v.y / page.y}; };
    return {inPage(part.min + Vec2{float(at.x), float(at.y)}), inPage(part.size), float(at.layer)};
}

void Triangles::PushClip(const Mat4& matrix, const Box& box) {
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

void Triangles::PopClip() { clips_.resize(clips_.size() - 4); }

void Triangles::Add(std::span<const Vertex> corners) {
    if (!clips_.empty()) corners = Clipped(corners);
    if (corners.size() < 3) return;
    const auto first = uint32_t(vertices_.size());
    vertices_.insert(vertices_.end(), corners.begin(), corners.end());
    for (uint32_t i = 2; i < corners.size(); i++)
        indices_.insert(indices_.end(), {first, first + i - 1, first + i});
    batches_.back().indexCount += (corners.size() - 2) * 3;
}

// Cuts off what lies below each plane. The result stays good until the next call.
std::span<const Triangles::Vertex> Triangles::Clipped(std::span<const Vertex> corners) {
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

int Triangles::Draw(const View& view) {
    if (renderer_) renderer_->Draw(view, vertices_, indices_, batches_);
    const int count = int(batches_.size());
    vertices_.clear();
    indices_.clear();
    batches_.clear();
    return count;
}
