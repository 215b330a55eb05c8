#include "client/base/util/engine/transform_ext.h"

#include <algorithm>
#include <cmath>

#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/core/extensions/ranges.h"
#include "client/base/util/engine/component_ext.h"

namespace KestrowLib::Extensions {

using engine::Bounds;
using engine::SceneObject;
using engine::Vec2;

namespace TransformExt {
namespace {

Bounds Measure(SceneObject& object, const RowLayout& layout) {
    if (!layout.useWidgetBounds) return ComponentExt::GetMaxBounds(object);
    return ComponentExt::GetMaxWidgetBounds(object).value_or(Bounds{object.Transform().Position(), {}});
}

/// Half the size of the object's box, and how far its middle lies from the object.
struct Reach {
    Reach(SceneObject& object, const RowLayout& layout) {
        const Bounds box = Measure(object, layout);
        half = box.size.Xy() * 0.5f;
        offset = (box.center - object.Transform().Position()).Xy();
    }
    Reach() = default;

    Vec2 half, offset;
};

void PlaceInRow(SceneObject& child, const RowLayout& layout, bool last, int neighbour) {
    const auto& row = child.Parent()->Children();
    const bool isThere = MiscExt::InRange(row, neighbour);
    child.Transform().SetLocalPosition(
        GetNextChildPositionExt(isThere ? row[std::size_t(neighbour)].get() : nullptr, child, layout, last));
}

void Collect(SceneObject& object, bool activeOnly, const engine::Delegate<void(SceneObject&)>& onAdded, Objects& all) {
    if (object.IsDestroyed() || (activeOnly && !object.IsActive())) return;
    all.push_back(&object);
    FuncExt::SafeInvoke(onAdded, object);
    const auto children = object.Children();  // the callback may change them
    for (const auto& child : children) Collect(*child, activeOnly, onAdded, all);
}

void ColorTree(SceneObject& object, const engine::Color& color, ComponentExt::VertextColorMode mode) {
    ComponentExt::SetVertexColor(object, color, mode);
    for (const auto& child : object.Children()) ColorTree(*child, color, mode);
}

}  // namespace

void AppendChild(SceneObject& parent, SceneObject& child, bool last) {
    child.SetParent(&parent);
    child.SetSiblingIndex(last ? parent.Children().size() : 0);
}

void AppendChild(SceneObject& parent, SceneObject& child, int index) {
    child.SetParent(&parent);
    child.SetSiblingIndex(std::size_t(std::max(index, 0)));
}

Vec2 GetNextChildPositionExt(SceneObject* prev, SceneObject& child, const RowLayout& layout, bool last) {
    const Reach own(child, layout), before = prev ? Reach(*prev, layout) : Reach();
    const Vec2 distance = (prev ? layout.padding : Vec2()) + before.half + own.half;
    const Vec2 offset = before.offset - own.offset;
    const Vec2 axis = last ? -layout.axis : layout.axis;
    Vec2 place = prev ? prev->Transform().LocalPosition().Xy() : Vec2();
    if (axis.x != 0) place.x += axis.x * distance.x + offset.x;
    if (axis.y != 0) place.y += axis.y * distance.y + offset.y;
    return place;
}

void AppendChildExt(SceneObject& parent, SceneObject& child, const RowLayout& layout, bool last) {
    AppendChild(parent, child, last);
    PlaceInRow(child, layout, last, last ? int(parent.Children().size()) - 2 : 1);
}

void AppendChildExt(SceneObject& parent, SceneObject& child, const RowLayout& layout, bool isScrollingFromBeginToEnd,
                    int index) {
    AppendChild(parent, child, index);
    PlaceInRow(child, layout, isScrollingFromBeginToEnd, isScrollingFromBeginToEnd ? index - 2 : index + 1);
}

Objects GetSceneObjects(AnyObject root, bool activeOnly, const engine::Delegate<void(SceneObject&)>& onAdded) {
    Objects all;
    if (root) Collect(*root, activeOnly, onAdded, all);
    return all;
}

Objects ChildrenWithBounds(const SceneObject& object) {
    Objects counting;
    for (const auto& child : object.Children())
        if (!MiscExt::IgnoresBounds(*child)) counting.push_back(child.get());
    return counting;
}

Objects ActiveChildrenWithBounds(const SceneObject& object) {
    Objects counting = ChildrenWithBounds(object);
    std::erase_if(counting, [](const SceneObject* child) { return !child->IsActive(); });
    return counting;
}

void SetCompOpacity(AnyObject root, float opacity) {
    if (!root) return;
    ColorTree(*root, {0, 0, 0, std::clamp(opacity, 0.f, 1.f)}, ComponentExt::VertextColorMode::OverrideOpacity);
}

void SetCompColor(AnyObject root, const engine::Color& color) {
    if (root) ColorTree(*root, color, ComponentExt::VertextColorMode::OverrideColorWithoutOpacity);
}

}  // namespace TransformExt

void TransformExtensions::LookAt2D(engine::Transform& transform, Vec2 target) {
    const Vec2 way = target - transform.LocalPosition().Xy();
    transform.SetWorldRotation(engine::Rotation::AroundZ(std::atan2(way.y, way.x) * engine::RadiansToDegrees + 180));
}

}  // namespace KestrowLib::Extensions
