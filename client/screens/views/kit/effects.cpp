/*
 * Recolours or mirrors the vertices of a mesh, and sets children out on a circle. The gradient
 * maps a vertex to a place in a square from 0 to 1, turns that by the angle, takes the colour
 * there and blends it with the colour the vertex already has. A gradient with several stops has
 * its triangles cut along them first. Changes made through Set mark the renderer's vertices as
 * dirty, and only when the value differs. The circle layout keeps no such mark: it works out its
 * places anew in each late frame.
 */
#include "client/screens/views/kit/effects.h"

#include <algorithm>
#include <cmath>

#include "engine/render/renderer.h"
#include "engine/scene/rect_transform.h"

namespace Kestrow::SDK::UI::Effects {
namespace {

using engine::Color;
using engine::Rect;
using engine::Vec2;
using engine::Vertex;

// Turns from the x axis towards the y axis: {1, 0} by 90 degrees gives {0, 1}. A negative angle
// undoes the turn, which CutAtStops relies on.
Vec2 Turn(Vec2 v, float degrees) {
    const float angle = degrees * engine::DegreesToRadians, c = std::cos(angle), s = std::sin(angle);
    return {v.x * c - v.y * s, v.x * s + v.y * c};
}

}  // namespace

// The numbers are those of the enumerators, which count from 0 in the order of their declaration,
// so a new order there has to be repeated here.
std::vector<engine::EnumValue> EnumNames(GradiantType*) {
    return {{"Linear", 0}, {"TwoDimensional", 1}, {"ComplexLinear", 2}};
}

void GradientEffect::Describe(engine::ClassBuilder<GradientEffect>& type) {
    using Self = GradientEffect;
    // Only alphaBlend and angle go through setters, which keep their ranges. The others are bound
    // as plain members: nothing here checks them or puts the stops in order of time.
    type.Base<Component>()
        .Field("blendMode", &Self::BlendMode)
        .Property("alphaBlend", &Self::AlphaBlend, &Self::SetAlphaBlend)
        .Property("angle", &Self::Angle, &Self::SetAngle)
        .Field("gradientType", &Self::GradientType)
        .Field("startColor", &Self::StartColor)
        .Field("endColor", &Self::EndColor)
        .Field("upperLeftColor", &Self::UpperLeft)
        .Field("upperRightColor", &Self::UpperRight)
        .Field("lowerRightColor", &Self::LowerRight)
        .Field("lowerLeftColor", &Self::LowerLeft)
        .Field("linearGradient", &Self::LinearGradient);
}

// An object without a renderer has nothing to draw anew, so the change is merely stored.
void GradientEffect::SetDirty() {
    if (auto* const graphic = Object().DrawRoles().renderer) graphic->SetVerticesDirty();
}

void GradientEffect::SetAlphaBlend(const float& alpha) {
    Set(&GradientEffect::alphaBlend_, std::clamp(alpha, 0.f, 1.f));
}

// Brings any finite angle into 0 up to but not including 360. std::fmod keeps the sign, so -450
// leaves -90, which becomes 270. A tiny negative rest can round to exactly 360 when that is added,
// and the last line makes it 0. ModifyMesh needs an angle that isn't negative for its scale.
void GradientEffect::SetAngle(const float& degrees) {
    const float rest = std::fmod(degrees, 360.f);
    const float angle = rest < 0 ? rest + 360 : rest;
    Set(&GradientEffect::angle_, angle >= 360 ? 0 : angle);
}

// Expects the stops in order of time. Between stops at 0.2 and 0.6, a time of 0.3 lies a quarter
// of the way. Times before the first stop get its colour, times after the last one that of the
// last.
Color GradientEffect::Evaluate(float time) const {
    if (LinearGradient.empty()) return Color::Black();
    const GradientStop* before = &LinearGradient.front();
    for (const GradientStop& stop : LinearGradient) {
        if (stop.time >= time) {
            // This is 0 at the first stop, where "before" is that stop itself; the check below
            // then avoids a division by zero.
            const float way = stop.time - before->time;
            return way > 0 ? engine::Lerp(before->color, stop.color, (time - before->time) / way) : stop.color;
        }
        before = &stop;
    }
    return before->color;
}

Color GradientEffect::ColorAt(Vec2 place) const {
    switch (GradientType) {
        case GradiantType::Linear:
            // The lower end has EndColor and the upper one StartColor. The clamp catches places
            // that lie outside the area or just past its edge by rounding.
            return engine::Lerp(EndColor, StartColor, std::clamp(place.y, 0.f, 1.f));
        case GradiantType::TwoDimensional:
            return UIUtils::GetColorInGradient(UpperLeft, UpperRight, LowerRight, LowerLeft, place);
        case GradiantType::ComplexLinear:
            return Evaluate(std::clamp(place.y, 0.f, 1.f));
    }
    return Color::Black();
}

/// Colours change evenly between corners only: every stop needs corners of its own.
void GradientEffect::CutAtStops(engine::Mesh& mesh, const Rect& area) const {
    // The triangles get vertices of their own, so that each can be cut without touching a
    // neighbour that shared a corner with it.
    std::vector<Vertex> triangles, cut;
    for (const std::uint32_t index : mesh.indices) triangles.push_back(mesh.vertices[index]);
    // The square of places from 0 to 1, turned by the angle, still has to hold the whole area.
    const float phi = std::fmod(angle_, 90.f) * engine::DegreesToRadians;
    // Between 1 at no turn and about 1.414 at 45 degrees. ModifyMesh uses the same value, and the
    // two must stay alike, or the cuts would miss the places where the colours change.
    const float scale = std::sin(phi) + std::cos(phi);
    for (const GradientStop& stop : LinearGradient) {
        // A stop at either end has no colours beyond it to part, so it needs no cut.
        if (stop.time < 0.001f || stop.time > 0.999f) continue;
        const auto inArea = [&](Vec2 turned) {
            // The way of ModifyMesh backwards: there a place is turned and then divided by the
            // scale, here it is multiplied and then turned back.
            const Vec2 place = Turn(turned * scale, -angle_) + Vec2{0.5f, 0.5f};
            return area.Min() + area.Size() * place;
        };
        // Two points on the line where the turned height equals the time of the stop; their
        // difference gives the direction of the cut.
        const Vec2 point = inArea({0, stop.time - 0.5f}), other = inArea({1, stop.time - 0.5f});
        cut.clear();
        for (std::size_t i = 0; i + 2 < triangles.size(); i += 3)
            UIUtils::SliceTriangle(triangles, i, cut, other - point, point);
        // What this stop has cut is the input for the next one, so a triangle can be cut by
        // several stops.
        std::swap(triangles, cut);
    }
    mesh.Clear();
    mesh.vertices = std::move(triangles);
    for (std::uint32_t i = 0; i < mesh.vertices.size(); ++i) mesh.indices.push_back(i);
}

void GradientEffect::ModifyMesh(engine::Mesh& mesh, const Rect& area) {
    // Also keeps the divisions by width and height below from dividing by zero.
    if (area.width <= 0 || area.height <= 0) return;
    // Has to come before the loop, so that the vertices added at the cuts get their colours too.
    if (GradientType == GradiantType::ComplexLinear) CutAtStops(mesh, area);
    const float phi = std::fmod(angle_, 90.f) * engine::DegreesToRadians;
    const float scale = std::sin(phi) + std::cos(phi);
    for (Vertex& vertex : mesh.vertices) {
        // Turns about the middle, hence the 0.5 taken off and added again. With an angle of 90 the
        // right edge, at 0.5 from the middle, gets the height 1 and so the upper end of the
        // gradient.
        const Vec2 from = vertex.position.Xy() - area.Min();
        const Vec2 place{from.x / area.width - 0.5f, from.y / area.height - 0.5f};
        const Color color = ColorAt(Turn(place, angle_) / scale + Vec2{0.5f, 0.5f});
        vertex.color = UIUtils::BlendColor(vertex.color, color, BlendMode, alphaBlend_);
    }
}

void Flippable::Describe(engine::ClassBuilder<Flippable>& type) {
    type.Base<Component>().Field("horizontal", &Flippable::Horizontal).Field("vertical", &Flippable::Vertical);
}

void Flippable::ModifyMesh(engine::Mesh& mesh, const Rect& area) {
    const Vec2 center = area.Center();
    for (Vertex& vertex : mesh.vertices) {
        // A reflection about the middle: in an area from 10 to 110, x = 10 becomes 110. With both
        // flags set the image is turned by half a circle.
        if (Horizontal) vertex.position.x = 2 * center.x - vertex.position.x;
        if (Vertical) vertex.position.y = 2 * center.y - vertex.position.y;
    }
}

void GradientStop::Describe(engine::ClassBuilder<GradientStop>& type) {
    type.Field("color", &GradientStop::color).Field("time", &GradientStop::time);
}

}  // namespace Kestrow::SDK::UI::Effects

namespace Kestrow::SDK::UI::Layouts {

void CircleLayoutGroup::Describe(engine::ClassBuilder<CircleLayoutGroup>& type) {
    using Self = CircleLayoutGroup;
    type.Base<Component>()
        .Field("radius", &Self::Radius)
        .Field("startAngle", &Self::StartAngle)
        .Field("endAngle", &Self::EndAngle)
        .Field("rotation", &Self::Rotation)
        .Field("lookAtCenter", &Self::LookAtCenter)
        .Field("onlyActiveChildren", &Self::OnlyActiveChildren);
}

// Places the children at once instead of waiting for the next late frame.
void CircleLayoutGroup::EnabledChanged(bool enabled) {
    if (enabled) Arrange();
}

void CircleLayoutGroup::Arrange() {
    const auto counts = [this](const engine::SceneObject& child) { return child.IsActive() || !OnlyActiveChildren; };
    int count = 0;
    // Counted ahead, as the step between two children depends on how many there are.
    for (const auto& child : Object().Children()) count += counts(*child);
    float angle = Rotation;
    for (const auto& child : Object().Children()) {
        if (!counts(*child)) continue;
        auto& place = child->MakeTransform<engine::RectTransform>();
        // With pivot and anchors in the middle, the anchored position is the offset of the child's
        // middle from that of the parent.
        place.SetPivot({0.5f, 0.5f});
        place.SetAnchorMin({0.5f, 0.5f});
        place.SetAnchorMax({0.5f, 0.5f});
        const float radians = angle * engine::DegreesToRadians;
        place.SetAnchoredPosition({std::cos(radians) * Radius, std::sin(radians) * Radius});
        place.SetAngle(LookAtCenter ? angle : 0);
        // Divided by the count, not by one less, so that on a full circle the last child doesn't
        // cover the first: four children stand at 0, 90, 180 and 270 degrees from Rotation. The
        // count can't be 0 here, since this child is part of it.
        angle += (EndAngle - StartAngle) / float(count);
    }
}

}  // namespace Kestrow::SDK::UI::Layouts
