#include "client/base/util/engine/math_kw.h"

#include "client/base/util/engine/vector_extensions.h"

namespace Kestrow::SDK::MathKw {

using engine::Vec2;
using engine::Vec4;

bool LineIntersect(Vec2 p1, Vec2 p2, Vec2 o, Vec2 dir, float& alpha) {
    const auto cross = [](Vec2 u, Vec2 v) { return u.x * v.y - u.y * v.x; };
    const float denominator = cross(p2 - p1, dir);
    alpha = denominator == 0 ? -1 : cross(o - p1, dir) / denominator;
    return alpha > 0 && alpha <= 1;
}

Vec2 RotateNormalizedPosition(Vec2 normalizedPosition, float angle) {
    const float quarter = (std::fmod(angle, 90.f) + (angle < 0 ? 90 : 0)) * engine::DegreesToRadians;
    const Vec2 middle{0.5f, 0.5f};
    const Vec2 turned = Extensions::VectorExtensions::Rotate(normalizedPosition - middle, angle);
    return turned / (std::sin(quarter) + std::cos(quarter)) + middle;
}

float PackFloats(float a, float b) {
    return std::floor(a * 65534) / 65535 + std::floor(b * 65534) / 65535 * 1.5259022e-5f;
}

Vec4 ClampToRect(Vec4 corners, const engine::Rect& rect) {
    const Vec4 r{std::max(corners.x, 0.f), std::max(corners.y, 0.f), std::max(corners.z, 0.f),
                 std::max(corners.w, 0.f)};
    if (r.x * r.x + r.y * r.y + r.z * r.z + r.w * r.w < 1e-10f) return {};
    float factor = 1;
    const std::pair<float, float> edges[] = {
        {rect.width, r.x + r.y}, {rect.width, r.z + r.w}, {rect.height, r.x + r.w}, {rect.height, r.z + r.y}};
    for (const auto& [length, radii] : edges)
        if (radii > 0) factor = std::min(factor, length / radii);
    return {r.x * factor, r.y * factor, r.z * factor, r.w * factor};
}

}  // namespace Kestrow::SDK::MathKw
