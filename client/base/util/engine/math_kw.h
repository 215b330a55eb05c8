#pragma once

#include <cmath>

#include "engine/math/rect.h"

namespace Kestrow::SDK::MathKw {

template <class Number>
bool EqualsWithError(Number a, Number b, Number error) {
    return error >= std::abs(a - b);
}
/// Compares the square of their distance.
inline bool EqualsWithError(engine::Vec3 a, engine::Vec3 b, float error) { return error >= (a - b).SquaredLength(); }
inline bool Near(double a, double b) { return EqualsWithError(a, b, 0.0001); }
inline bool Near(float a, float b) { return EqualsWithError(a, b, 0.0001f); }
inline bool VeryNear(float a, float b) { return EqualsWithError(a, b, 1e-8f); }

/// Whether the line through `o` crosses the stretch from p1 (without it) to p2, and at which part of the way; -1 when
/// the two are parallel.
bool LineIntersect(engine::Vec2 p1, engine::Vec2 p2, engine::Vec2 o, engine::Vec2 dir, float& alpha);

/// Turns a point of the unit square about its middle, and shrinks the turned square until it fits into the old one.
engine::Vec2 RotateNormalizedPosition(engine::Vec2 normalizedPosition, float angle);

/// Two fractions in one number, for shaders that take it apart again.
float PackFloats(float a, float b);

/// Radii of a rectangle's corners, shrunk together until no two on one edge are longer than it. x and y share the first
/// horizontal edge, z and w the other; x and w are on one side.
engine::Vec4 ClampToRect(engine::Vec4 corners, const engine::Rect& rect);

}  // namespace Kestrow::SDK::MathKw
