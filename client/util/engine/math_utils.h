#pragma once

#include <span>

#include "client/util/engine/math_kw.h"

namespace KestrowLib::MathUtils {

using Kestrow::SDK::MathKw::EqualsWithError;
using Kestrow::SDK::MathKw::Near;

/// The decimal digits of the number, and one more for a minus.
int Digits(int n);

/// The box around the points; empty for fewer than two. The older screens of some games take the points as seen from
/// the origin and expect a wider box: the project's settings say so.
engine::Bounds GetAABB(std::span<const engine::Vec2> points, engine::Vec2 origin = {});

}  // namespace KestrowLib::MathUtils
