#pragma once

#include <optional>

#include "client/base/core/extensions/scene_object_utilities.h"
#include "engine/gfx/sprite.h"
#include "engine/math/color.h"

namespace KestrowLib::Extensions {

/// Boxes and colours of objects; with the sorting, visibility and plain boxes of MiscExt. Boxes are in the world.
namespace ComponentExt {

using MiscExt::GetBounds, MiscExt::GetMaxBounds, MiscExt::GetBoundsList, MiscExt::GetBoundsAsRect, MiscExt::Names;
using MiscExt::GetLowestSortingOrderInChildren, MiscExt::GetHighestSortingOrderInChildren;
using MiscExt::GetSortingLayer, MiscExt::GetSortingOrder, MiscExt::IncSortingOrderRecursively;
using MiscExt::SetActive, MiscExt::IsActive, MiscExt::SetVisible, MiscExt::IsVisible, MiscExt::InCamera;

/// What can be touched of it: its own widget's box if that has a collider, else those of the widgets below it. None
/// without such a widget.
std::optional<engine::Bounds> GetMaxWidgetBounds(AnyObject object, const Names& ignore = {});
/// On a canvas its rectangle, in its own space; elsewhere its touch area, if it has one and that is wanted, else what
/// is seen.
engine::Bounds GetMaxBoundsIncludingCanvas(AnyObject object, const Names& ignore = {}, bool checkCollider = false);
/// With width and height multiplied.
engine::Bounds GetScaledBounds(AnyObject object, float scale);
engine::Bounds GetScaledMaxBounds(AnyObject object, float scale);

/// A flat box.
inline engine::Bounds ToBounds(const engine::Rect& rect) { return {rect.Center(), rect.Size()}; }
/// In pixels, from the upper left corner of the screen.
engine::Rect ToScreenRect(const engine::Bounds& bounds);
/// Divides width and height; a scale of 0 gives 0. The result is flat.
engine::Bounds ScaleInverse(const engine::Bounds& bounds, engine::Vec2 scale);
/// The box around what the transform makes of it. The centre stays where it is unless told otherwise.
engine::Bounds TransformBounds(const engine::Transform& t, const engine::Bounds& bounds, bool transformCenter);

enum class VertextColorMode { OverrideColor, OverrideColorWithoutOpacity, OverrideOpacity };
engine::Color ApplyVertextColorModifier(const engine::Color& originalColor, const engine::Color& newColor,
                                        VertextColorMode mode);
/// Colours what draws the object.
void SetVertexColor(AnyObject object, const engine::Color& color, VertextColorMode mode);

}  // namespace ComponentExt

namespace VectorExt {
/// Each component divided by that of the scale; 0 where the scale is 0.
constexpr engine::Vec3 ScaledInverse(engine::Vec3 v, engine::Vec3 scale) {
    return {scale.x == 0 ? 0 : v.x / scale.x, scale.y == 0 ? 0 : v.y / scale.y, scale.z == 0 ? 0 : v.z / scale.z};
}
}  // namespace VectorExt

namespace BoundsExtensions {
/// At depth 0.
inline engine::Bounds GetBounds2D(const engine::Bounds& bounds) { return {bounds.center.Xy(), bounds.size}; }
}  // namespace BoundsExtensions

namespace SpriteExtensions {
/// Without its borders, in units.
inline engine::Vec2 GetCroppedSize(const engine::Sprite& sprite) {
    const engine::Borders& borders = sprite.borders;
    return (sprite.rect.Size() - engine::Vec2{borders.left + borders.right, borders.bottom + borders.top}) /
           sprite.pixelsPerUnit;
}
}  // namespace SpriteExtensions

}  // namespace KestrowLib::Extensions
