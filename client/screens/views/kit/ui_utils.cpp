#include "client/screens/views/kit/ui_utils.h"

#include <algorithm>

#include "client/base/core/diagnostics/core_logger.h"

namespace Kestrow::SDK::UI {
namespace {

using engine::Color;
using engine::Vec2;
using engine::Vertex;

float Clamp01(float value) { return std::clamp(value, 0.f, 1.f); }

/// Where on the way from p to q the line crosses it; -1 when it doesn't.
float Crossing(Vec2 p, Vec2 q, Vec2 point, Vec2 direction) {
    const auto cross = [](Vec2 u, Vec2 w) { return u.x * w.y - u.y * w.x; };
    const float denominator = cross(q - p, direction);
    return denominator == 0 ? -1 : cross(point - p, direction) / denominator;
}

}  // namespace

std::vector<engine::EnumValue> EnumNames(ColorBlendMode*) { return {{"Override", 0}, {"Multiply", 1}}; }

namespace UIUtils {

Color GetColorInGradient(const Color& ul, const Color& ur, const Color& lr, const Color& ll, Vec2 place) {
    const float x = Clamp01(place.x);
    return engine::Lerp(engine::Lerp(ll, lr, x), engine::Lerp(ul, ur, x), Clamp01(place.y));
}

Color BlendColor(const Color& c1, const Color& c2, ColorBlendMode mode, float alpha) {
    if (mode != ColorBlendMode::Override && mode != ColorBlendMode::Multiply) {
        Diagnostics::CoreLogger::UI().Warning()("ColorBlendMode is not supported: {0}", int(mode));
        return c1;
    }
    return engine::Lerp(c1, mode == ColorBlendMode::Override ? c2 : c1 * c2, Clamp01(alpha));
}

Vertex Lerp(const Vertex& a, const Vertex& b, float t) {
    t = Clamp01(t);
    Vertex made;
    made.position = engine::Lerp(a.position, b.position, t);
    made.color = engine::Lerp(Color(a.color), Color(b.color), t);
    made.uv0 = engine::Lerp(a.uv0, b.uv0, t);
    made.uv1 = engine::Lerp(a.uv1, b.uv1, t);
    made.uv2 = engine::Lerp(a.uv2, b.uv2, t);
    made.uv3 = engine::Lerp(a.uv3, b.uv3, t);
    return made;
}

void SliceTriangle(const std::vector<Vertex>& tris, std::size_t idx, std::vector<Vertex>& list, Vec2 sliceDirection,
                   Vec2 point) {
    const Vertex &a = tris[idx], &b = tris[idx + 1], &c = tris[idx + 2];
    const auto cut = [&](const Vertex& p, const Vertex& q) {
        return Crossing(p.position.Xy(), q.position.Xy(), point, sliceDirection);
    };
    const float sab = cut(a, b), sbc = cut(b, c), sca = cut(c, a);
    const bool isAbCut = sab > 0 && sab <= 1, isBcCut = sbc > 0 && sbc <= 1;
    const Vertex ab = Lerp(a, b, sab), bc = Lerp(b, c, sbc), ca = Lerp(c, a, sca);
    if (isAbCut && isBcCut)
        list.insert(list.end(), {a, ab, c, ab, bc, c, ab, b, bc});
    else if (isAbCut)
        list.insert(list.end(), {c, ca, b, ca, ab, b, ca, a, ab});
    else if (isBcCut)
        list.insert(list.end(), {b, bc, a, bc, ca, a, bc, c, ca});
    else
        list.insert(list.end(), {a, b, c});
}

}  // namespace UIUtils
}  // namespace Kestrow::SDK::UI
