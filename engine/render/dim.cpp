/*
 * Draws one mesh that covers its rectangle except for a rounded hole around another object, and
 * answers touches from the same hole. Hole() works it out at each call from where that object is
 * now, so picture and touches both follow it.
 */
#include "engine/render/dim.h"

#include "engine/gfx/draw_list.h"
#include "engine/gfx/sprite_mesh.h"
#include "engine/input/touch.h"
#include "engine/render/render_system.h"
#include "engine/scene/rect_transform.h"

namespace engine {

void Dim::Describe(ClassBuilder<Dim>& type) {
    type.Base<Renderer>()
        .Field("shown", &Dim::shown_)
        .Field("margin", &Dim::margin_)
        .Field("radius", &Dim::radius_)
        .Field("softness", &Dim::softness_);
}

std::optional<Rect> Dim::Hole() const {
    const SceneObject* object = shown_.Get();
    const auto area = object && object->IsActiveInHierarchy() ? AreaOf(*object) : std::nullopt;
    if (!area) return {};
    // Turning or mirroring can swap the corners on the way into this space, so they are sorted
    // again below. Sides at 10 and 50 with a margin of 12 become -2 and 62.
    const Vec2 a = Transform().InverseTransformPoint(area->Min()).Xy();
    const Vec2 b = Transform().InverseTransformPoint(area->Max()).Xy();
    const Vec2 margin{margin_, margin_};
    return Rect::FromMinMax(Vec2{std::min(a.x, b.x), std::min(a.y, b.y)} - margin,
                            Vec2{std::max(a.x, b.x), std::max(a.y, b.y)} + margin);
}

bool Dim::IsOpenAt(Vec2 point) const {
    const auto hole = Hole();
    return hole && hole->Contains(point);
}

Rect Dim::LocalBounds() const {
    const auto* rectangle = Transform().AsRect();
    return rectangle ? rectangle->LocalRect() : Rect();
}

void Dim::Draw(const DrawContext& context) {
    const Rect area = LocalBounds(), hole = Hole().value_or(Rect());
    const Vec2 shape{radius_, softness_};
    // Builds the mesh again only after a change. The margin needs no check of its own, as it is
    // already part of the hole.
    if (!(area == builtFor_) || !(hole == builtHole_) || !(shape == builtShape_)) {
        mesh_.Clear();
        AddAllButRoundedRectangle(mesh_, area, hole, Color32(255, 255, 255),
                                  {radius_, radius_, radius_, radius_, 0, softness_});
        builtFor_ = area;
        builtHole_ = hole;
        builtShape_ = shape;
    }
    DrawItem item = MakeItem(context, context.system.ShapeMaterial());
    item.mesh = &mesh_;
    Submit(context, item);
}

}  // namespace engine
