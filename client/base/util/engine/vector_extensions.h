#pragma once

#include "engine/math/vec.h"

namespace Kestrow::SDK::Extensions {

enum class Direction { Up, Down, Right, Left };

namespace VectorExtensions {

/// Counter-clockwise.
engine::Vec2 Rotate(engine::Vec2 vector, float degrees);
/// Where it mostly points; up or down when it is halfway.
Direction GetDirection(engine::Vec2 vector);

/// Keeps what lies along the axis: 0 is horizontal, 1 vertical.
constexpr engine::Vec2 ClearAxis(engine::Vec2 vector, int axis) {
    return {axis == 0 ? vector.x : 0, axis == 1 ? vector.y : 0};
}

/// Any number from x to y; x when there is nothing between them.
float RandomRange(engine::Vec2 range);
/// Any whole number from the first up to, not including, the last; the first when there is none.
int RandomRange(int first, int last);

}  // namespace VectorExtensions
}  // namespace Kestrow::SDK::Extensions
