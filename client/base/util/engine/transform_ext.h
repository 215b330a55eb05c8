#pragma once

#include "client/base/core/extensions/scene_object_utilities.h"
#include "engine/base/delegate.h"
#include "engine/math/color.h"

namespace KestrowLib::Extensions {

/// Children in rows, and whole trees at once. The children and ancestors themselves are SceneObject::Children and
/// Parent.
namespace TransformExt {

using Objects = std::vector<engine::SceneObject*>;

/// Keeps its place in the world.
void AppendChild(engine::SceneObject& parent, engine::SceneObject& child, bool last);
void AppendChild(engine::SceneObject& parent, engine::SceneObject& child, int index);

/// How a child is put beside its neighbour.
struct RowLayout {
    engine::Vec2 axis{0, 1};  ///< from the end of the row towards its beginning
    engine::Vec2 padding;
    bool useWidgetBounds = false;  ///< measures what can be touched instead of what is drawn
};
/// The place in the row of a child beside its neighbour, after or before it. Without a neighbour the child's edge lies
/// at the beginning of the row.
engine::Vec2 GetNextChildPositionExt(engine::SceneObject* prev, engine::SceneObject& child, const RowLayout& layout,
                                     bool last);
/// Appends the child and puts it next to the former end of the row, at its last or at its first end.
void AppendChildExt(engine::SceneObject& parent, engine::SceneObject& child, const RowLayout& layout, bool last);

/// The same for a list that scrolls: at that place among the children. Scrolling from begin to end it stands next to
/// the one two places before that index, else to the one after it.
void AppendChildExt(engine::SceneObject& parent, engine::SceneObject& child, const RowLayout& layout,
                    bool isScrollingFromBeginToEnd, int index);

/// The object and all below it, each before its children, with a call for each as it is found. What is switched off is
/// left out with all below it if only active ones are wanted.
Objects GetSceneObjects(AnyObject root, bool activeOnly,
                        const engine::Delegate<void(engine::SceneObject&)>& onAdded = {});

/// The children that count for the box of the object.
Objects ChildrenWithBounds(const engine::SceneObject& object);
Objects ActiveChildrenWithBounds(const engine::SceneObject& object);

/// Of all that draws the object and what is below it. The opacity is kept between 0 and 1.
void SetCompOpacity(AnyObject root, float opacity);
void SetCompColor(AnyObject root, const engine::Color& color);

}  // namespace TransformExt

namespace TransformExtensions {
/// Turns it, flat, so that its left side faces the point; both are taken in the space of its parent.
void LookAt2D(engine::Transform& transform, engine::Vec2 target);
}  // namespace TransformExtensions

}  // namespace KestrowLib::Extensions
