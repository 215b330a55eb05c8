#include "client/base/util/engine/component_ext.h"

#include <algorithm>

#include "client/base/core/neighbours/legacy_widgets.h"
#include "client/base/util/engine/screen_utils.h"
#include "engine/app/application.h"
#include "engine/input/touch.h"
#include "engine/render/renderer.h"
#include "engine/render/screen.h"
#include "engine/scene/rect_transform.h"

namespace KestrowLib::Extensions::ComponentExt {

using engine::Bounds;
using engine::SceneObject;
using engine::Vec3;

namespace {

/// The widgets nearest below the object, on each way down.
template <class Visitor>
void ForWidgetsBelow(const SceneObject& object, const Visitor& visit) {
    for (const auto& child : object.Children()) {
        const auto widgets = child->GetAll<IWidget>();
        for (const IWidget* widget : widgets) visit(*child, *widget);
        if (widgets.empty()) ForWidgetsBelow(*child, visit);
    }
}

Bounds Scaled(Bounds bounds, float scale) {
    bounds.size = bounds.size * Vec3{scale, scale, 1};
    return bounds;
}

}  // namespace

std::optional<Bounds> GetMaxWidgetBounds(AnyObject object, const Names& ignore) {
    if (!object) return {};
    if (const auto* procedural = object->Get<IProceduralBounds>()) return procedural->GetMaxBounds(ignore);
    if (const auto* own = object->Get<IWidget>(); own && own->UseColliderIfExists()) return own->GetWidgetBounds();
    std::optional<Bounds> sum;
    ForWidgetsBelow(*object, [&](const SceneObject& child, const IWidget& widget) {
        if (std::find(ignore.begin(), ignore.end(), child.Name()) != ignore.end()) return;
        if (!sum) sum = Bounds{child.Transform().Position(), {}};
        if (widget.UseColliderIfExists()) sum = sum->Union(widget.GetWidgetBounds());
    });
    return sum;
}

Bounds GetMaxBoundsIncludingCanvas(AnyObject object, const Names& ignore, bool checkCollider) {
    if (!object) return {};
    if (const auto* rectangle = object->Transform().AsRect()) return ToBounds(rectangle->LocalRect());
    const auto* area = checkCollider ? object->Get<engine::TouchArea>() : nullptr;
    return area ? TransformBounds(area->Transform(), ToBounds(area->LocalArea()), true) : GetMaxBounds(object, ignore);
}

Bounds GetScaledBounds(AnyObject object, float scale) { return Scaled(GetBounds(object), scale); }
Bounds GetScaledMaxBounds(AnyObject object, float scale) { return Scaled(GetMaxBounds(object), scale); }

engine::Rect ToScreenRect(const Bounds& bounds) {
    const engine::Vec2 low = ScreenUtils::WorldToScreenPoint(bounds.Min());
    const engine::Vec2 high = ScreenUtils::WorldToScreenPoint(bounds.Max());
    const int height = engine::Application::Current().Get<engine::Screen>().Height();
    return {low.x, float(height) - high.y, high.x - low.x, high.y - low.y};
}

Bounds ScaleInverse(const Bounds& bounds, engine::Vec2 scale) {
    return {bounds.center, VectorExt::ScaledInverse(bounds.size, scale)};
}

Bounds TransformBounds(const engine::Transform& t, const Bounds& bounds, bool transformCenter) {
    const Bounds around = t.LocalToWorld().TransformBounds(bounds);
    return transformCenter ? around : Bounds{bounds.center, around.size};
}

engine::Color ApplyVertextColorModifier(const engine::Color& originalColor, const engine::Color& newColor,
                                        VertextColorMode mode) {
    switch (mode) {
        case VertextColorMode::OverrideColorWithoutOpacity:
            return newColor.WithAlpha(originalColor.a);
        case VertextColorMode::OverrideOpacity:
            return originalColor.WithAlpha(newColor.a);
        default:
            return newColor;
    }
}

void SetVertexColor(AnyObject object, const engine::Color& color, VertextColorMode mode) {
    if (auto* renderer = object ? object->Get<engine::Renderer>() : nullptr)
        renderer->SetColor(ApplyVertextColorModifier(renderer->Color(), color, mode));
}

}  // namespace KestrowLib::Extensions::ComponentExt
