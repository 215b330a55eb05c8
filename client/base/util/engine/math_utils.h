#pragma once

#include <span>
#include <vector>

#include "client/base/util/engine/math_kw.h"

namespace engine {
class Transform;
}

namespace KestrowLib::MathUtils {

using Kestrow::SDK::MathKw::EqualsWithError;
using Kestrow::SDK::MathKw::Near;

/// The decimal digits of the number, and one more for a minus.
int Digits(int n);

/// The box around the points; empty for fewer than two. The older screens of some games take the points as seen from
/// the origin and expect a wider box: the project's settings say so.
engine::Bounds GetAABB(std::span<const engine::Vec2> points, engine::Vec2 origin = {});

using Transforms = std::span<const engine::Transform* const>;
/// Where the points are in the world, seen from the front.
std::vector<engine::Vec2> GetPositions(Transforms points);
engine::Bounds GetAABB(Transforms points, const engine::Transform* origin);

}  // namespace KestrowLib::MathUtils
