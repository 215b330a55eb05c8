#pragma once

#include <vector>

#include "engine/gfx/mesh.h"
#include "engine/types/type.h"

namespace Kestrow::SDK::UI {

enum class ColorBlendMode { Override, Multiply };
std::vector<engine::EnumValue> EnumNames(ColorBlendMode*);

/// Colours and triangles, for what changes the look of others.
namespace UIUtils {

/// Between four corners, at a place from (0, 0), the lower left, to (1, 1).
engine::Color GetColorInGradient(const engine::Color& ul, const engine::Color& ur, const engine::Color& lr,
                                 const engine::Color& ll, engine::Vec2 normalizedPosition);
/// From c1 towards c2, or towards both multiplied.
engine::Color BlendColor(const engine::Color& c1, const engine::Color& c2, ColorBlendMode mode, float alpha);
engine::Vertex Lerp(const engine::Vertex& a, const engine::Vertex& b, float t);
/// Adds the triangle that begins at `idx` to the list, in three pieces if the line through the point crosses it.
void SliceTriangle(const std::vector<engine::Vertex>& tris, std::size_t idx, std::vector<engine::Vertex>& list,
                   engine::Vec2 sliceDirection, engine::Vec2 point);

}  // namespace UIUtils
}  // namespace Kestrow::SDK::UI
