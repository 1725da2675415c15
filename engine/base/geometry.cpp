#include "engine/base/geometry.h"

#include <charconv>
#include <numbers>

#include "engine/base/text.h"

namespace {
constexpr float radians = std::numbers::pi_v<float> / 180;
}

Quat Quat::AngleAxis(float degrees, Vec3 axis) {
    const float length = axis.Length();
    if (length == 0) return {};
    const float half = degrees * radians / 2;
    const Vec3 v = axis * (std::sin(half) / length);
    return {v.x, v.y, v.z, std::cos(half)};
}

Quat Quat::Euler(Vec3 degrees) {
    return AngleAxis(degrees.y, {0, 1, 0}) * AngleAxis(degrees.x, {1, 0, 0}) *
           AngleAxis(degrees.z, {0, 0, 1});
}

Quat Quat::operator*(const Quat& o) const {
    return {w * o.x + x * o.w + y * o.z - z * o.y, w * o.y + y * o.w + z * o.x - x * o.z,
            w * o.z + z * o.w + x * o.y - y * o.x, w * o.w - x * o.x - y * o.y - z * o.z};
}

Vec3 Quat::operator*(Vec3 v) const {
    const Vec3 u{x, y, z};
    const Vec3 t = Cross(u, v) * 2;
    return v + t * w + Cross(u, t);
}

Quat Slerp(Quat a, Quat b, float t) {
    float cosine = a.x * b.x + a.y * b.y + a.z * b.z + a.w * b.w;
    if (cosine < 0) {  // the shorter way round
        b = {-b.x, -b.y, -b.z, -b.w};
        cosine = -cosine;
    }
    float partA = 1 - t, partB = t;
    if (cosine < 0.9995f) {
        const float angle = std::acos(cosine);
        partA = std::sin(partA * angle) / std::sin(angle);
        partB = std::sin(partB * angle) / std::sin(angle);
    }
    Quat q{a.x * partA + b.x * partB, a.y * partA + b.y * partB, a.z * partA + b.z * partB,
           a.w * partA + b.w * partB};
    const float length = std::sqrt(q.x * q.x + q.y * q.y + q.z * q.z + q.w * q.w);
    return {q.x / length, q.y / length, q.z / length, q.w / length};
}

Mat4 Mat4::Place(Vec3 position, const Quat& rotation, Vec3 scale) {
    const Vec3 right = rotation * Vec3{scale.x, 0, 0};
    const Vec3 up = rotation * Vec3{0, scale.y, 0};
    const Vec3 forward = rotation * Vec3{0, 0, scale.z};
    return {{right.x, right.y, right.z, 0, up.x, up.y, up.z, 0, forward.x, forward.y, forward.z, 0,
             position.x, position.y, position.z, 1}};
}

Mat4 Mat4::Orthographic(float halfWidth, float halfHeight, float near, float far) {
    return {{1 / halfWidth, 0, 0, 0, 0, 1 / halfHeight, 0, 0, 0, 0, 2 / (far - near), 0, 0, 0,
             -(far + near) / (far - near), 1}};
}

Mat4 Mat4::Perspective(float verticalDegrees, float aspect, float near, float far) {
    const float zoom = 1 / std::tan(verticalDegrees * radians / 2);
    return {{zoom / aspect, 0, 0, 0, 0, zoom, 0, 0, 0, 0, (far + near) / (far - near), 1, 0, 0,
             -2 * far * near / (far - near), 0}};
}

Mat4 Mat4::operator*(const Mat4& o) const {
    Mat4 out;
    for (int column = 0; column < 4; column++)
        for (int row = 0; row < 4; row++) {
            float sum = 0;
            for (int k = 0; k < 4; k++) sum += m[k * 4 + row] * o.m[column * 4 + k];
            out.m[column * 4 + row] = sum;
        }
    return out;
}

Vec3 Mat4::Project(Vec3 p) const {
    const float w = m[3] * p.x + m[7] * p.y + m[11] * p.z + m[15];
    return w == 0 ? Vec3{} : Point(p) * (1 / w);
}

Mat4 Mat4::Inverse() const {
    // By cofactors of 2 x 2 blocks.
    const float a0 = m[0] * m[5] - m[1] * m[4], a1 = m[0] * m[6] - m[2] * m[4],
                a2 = m[0] * m[7] - m[3] * m[4];
    const float a3 = m[1] * m[6] - m[2] * m[5], a4 = m[1] * m[7] - m[3] * m[5],
                a5 = m[2] * m[7] - m[3] * m[6];
    const float b0 = m[8] * m[13] - m[9] * m[12], b1 = m[8] * m[14] - m[10] * m[12];
    const float b2 = m[8] * m[15] - m[11] * m[12], b3 = m[9] * m[14] - m[10] * m[13];
    const float b4 = m[9] * m[15] - m[11] * m[13], b5 = m[10] * m[15] - m[11] * m[14];
    const float determinant = a0 * b5 - a1 * b4 + a2 * b3 + a3 * b2 - a4 * b1 + a5 * b0;
    if (determinant == 0) return {{0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0, 0}};
    Mat4 out{{m[5] * b5 - m[6] * b4 + m[7] * b3, -m[1] * b5 + m[2] * b4 - m[3] * b3,
              m[13] * a5 - m[14] * a4 + m[15] * a3, -m[9] * a5 + m[10] * a4 - m[11] * a3,
              -m[4] * b5 + m[6] * b2 - m[7] * b1, m[0] * b5 - m[2] * b2 + m[3] * b1,
              -m[12] * a5 + m[14] * a2 - m[15] * a1, m[8] * a5 - m[10] * a2 + m[11] * a1,
              m[4] * b4 - m[5] * b2 + m[7] * b0, -m[0] * b4 + m[1] * b2 - m[3] * b0,
              m[12] * a4 - m[13] * a2 + m[15] * a0, -m[8] * a4 + m[9] * a2 - m[11] * a0,
              -m[4] * b3 + m[5] * b1 - m[6] * b0, m[0] * b3 - m[1] * b1 + m[2] * b0,
              -m[12] * a3 + m[13] * a1 - m[14] * a0, m[8] * a3 - m[9] * a1 + m[10] * a0}};
    for (float& value : out.m) value /= determinant;
    return out;
}

std::optional<Color> ParseColor(std::string_view text) {
    static constexpr std::pair<std::string_view, unsigned> names[] = {
        {"white", 0xFFFFFF},   {"black", 0x000000},  {"red", 0xFF0000},    {"green", 0x008000},
        {"blue", 0x0000FF},    {"yellow", 0xFFFF00}, {"orange", 0xFFA500}, {"cyan", 0x00FFFF},
        {"magenta", 0xFF00FF}, {"lime", 0x00FF00},   {"purple", 0x800080}, {"grey", 0x808080},
        {"silver", 0xC0C0C0},  {"brown", 0xA52A2A},
    };
    if (!text.starts_with('#')) {
        for (const auto& [name, hex] : names)
            if (ToLower(text) == name) return Color::Rgb(hex);
        return std::nullopt;
    }
    text.remove_prefix(1);
    std::string digits;
    for (const char digit : text) digits.append(text.size() < 6 ? 2 : 1, digit);
    if (digits.size() == 6) digits += "ff";
    unsigned value = 0;
    const auto [end, error] = std::from_chars(digits.data(), digits.data() + digits.size(), value, 16);
    if (digits.size() != 8 || error != std::errc() || end != digits.data() + 8) return std::nullopt;
    return Color::Rgb(value >> 8, float(value & 255) / 255);
}
