/*
 * Reads and changes visibility, boxes and drawing order of an object or its whole tree. Objects
 * come as AnyObject, which is empty for a null or destroyed one. Changes to trees go through
 * ForTree, which reaches inactive objects too. Boxes of trees come from MeasureTree, which leaves
 * out inactive branches and cuts what lies under a mask; GetMaxBounds joins them, GetBoundsList
 * collects them. A new layer or order goes to the renderer first and then to the masking member.
 */
#include "client/base/core/extensions/scene_object_utilities.h"

#include <algorithm>
#include <cmath>

#include "client/base/core/neighbours/legacy_widgets.h"
#include "engine/audio/audio_source.h"
#include "engine/render/camera.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"
#include "engine/scene/object_layers.h"
#include "engine/scene/rect_transform.h"

namespace KestrowLib::Extensions::MiscExt {

using engine::Bounds;
using engine::Renderer;
using engine::SceneObject;

namespace {

Renderer* RendererOf(AnyObject object) { return object ? object->Get<Renderer>() : nullptr; }

// Visits an object before its children. The visitor must not add or remove siblings of what it
// visits, since the loop one level up is still walking them.
template <class Visitor>
void ForTree(SceneObject* object, const Visitor& visit) {
    if (!object) return;
    visit(*object);
    for (const auto& child : object->Children()) ForTree(child.get(), visit);
}

void TellMask(const SceneObject& object, std::string_view layer) {
    if (auto* masked = object.Get<IMaskingMember>()) masked->UpdateSortingOrderValue(layer);
}

/// What both cover; without size where they don't meet.
Bounds Common(const Bounds& a, const Bounds& b) {
    // The larger low ends and the smaller high ends: 0 to 4 and 3 to 6 leave 3 to 4. Boxes that
    // only touch count as apart. The depth is that of the first box.
    const engine::Vec3 low = a.Min(), high = a.Max(), otherLow = b.Min(), otherHigh = b.Max();
    const engine::Vec2 min{std::max(low.x, otherLow.x), std::max(low.y, otherLow.y)};
    const engine::Vec2 max{std::min(high.x, otherHigh.x), std::min(high.y, otherHigh.y)};
    return max.x > min.x && max.y > min.y ? Bounds::FromMinMax({min, low.z}, {max, high.z}) : Bounds();
}

/// Visits the box of each active renderer from the object down, but for one: as much of it as the masks on the way
/// leave. Lists do so in every frame: it asks for no memory.
template <class Visitor>
void MeasureTree(SceneObject& object, const Renderer* except, const Names& ignore, const Visitor& visit,
                 const Bounds* window = nullptr) {
    if (!object.IsActiveInHierarchy()) return;
    const auto* renderer = object.Get<Renderer>();
    // A renderer that doesn't count leaves out its own box only; the children are still visited.
    const bool counts = renderer && renderer != except && !IgnoresBounds(object) &&
                        std::find(ignore.begin(), ignore.end(), object.Name()) == ignore.end();
    if (counts) {
        const auto* procedural = object.Get<IProceduralBounds>();
        const Bounds bounds = procedural ? procedural->GetMaxBounds({}) : renderer->WorldBounds();
        const Bounds seen = window ? Common(bounds, *window) : bounds;
        // Common gives an empty box for what a mask hides whole, and that one is dropped. Without
        // a mask, boxes of no size reach the visitor too.
        if (!window || !(seen == Bounds())) visit(seen);
    }
    const auto* masked = object.DrawRoles().mask ? object.Transform().AsRect() : nullptr;
    // Has to live outside the block below: window points to it while the children are measured.
    Bounds inner;
    if (masked) {
        const engine::Rect& area = masked->LocalRect();
        inner = masked->LocalToWorld().TransformBounds({area.Center(), area.Size()});
        // A mask inside a mask can only narrow the window. Its own box was measured above, against
        // the outer one.
        if (window) inner = Common(inner, *window);
        window = &inner;
    }
    for (const auto& child : object.Children()) MeasureTree(*child, except, ignore, visit, window);
}

/// The nearest picture or text above; effects and figures aside.
const Renderer* NearestAbove(AnyObject object) {
    if (!object) return nullptr;
    for (const SceneObject* above = object->Parent(); above; above = above->Parent()) {
        if (!above->IsActiveInHierarchy()) continue;
        if (const auto* sprite = above->Get<engine::SpriteRenderer>()) return sprite;
        if (const auto* shape = above->Get<engine::ShapeRenderer>()) return shape;
        if (const auto* text = above->Get<engine::TextRenderer>()) return text;
    }
    return nullptr;
}

}  // namespace

void SetActive(AnyObject object, bool active) {
    if (object) object->SetActive(active);
}

bool IsActive(AnyObject object) { return object && object->IsActive(); }

void SetVisible(AnyObject object, bool visible) {
    if (Renderer* renderer = RendererOf(object)) renderer->SetEnabled(visible);
}

bool IsVisible(AnyObject object) {
    if (!object) return false;
    // One that is switched off may have made room for a picture below it, which was downloaded.
    if (const Renderer* renderer = RendererOf(object); renderer && renderer->IsEnabled()) return renderer->IsVisible();
    const auto& children = object->Children();
    // A child with an enabled renderer answers for itself; what lies below it isn't asked.
    return std::any_of(children.begin(), children.end(), [](const auto& child) { return IsVisible(*child); });
}

bool InCamera(AnyObject object) {
    const engine::Camera* camera = engine::Camera::Main();
    // The box is that of the whole tree, and any overlap will do. Without a main camera the answer
    // is false.
    return object && camera && camera->WorldView().Overlaps(GetBoundsAsRect(object));
}

bool isPlayingSafe(const engine::Ref<const engine::AudioSource>& audio) { return audio && audio->IsPlaying(); }

bool IgnoresBounds(AnyObject object) {
    if (!object) return false;
    const auto isMarked = [](const auto& component) {
        const auto* marker = dynamic_cast<const IIgnoreBounds*>(component.get());
        return marker && marker->IgnoresBounds();
    };
    return std::any_of(object->Components().begin(), object->Components().end(), isMarked);
}

Bounds GetBounds(AnyObject object) {
    if (!object) return {};
    if (const auto* procedural = object->Get<IProceduralBounds>()) return procedural->GetBounds();
    const Renderer* renderer = RendererOf(object);
    return renderer ? renderer->WorldBounds() : Bounds{object->Transform().Position(), {}};
}

Bounds GetLocalBounds(AnyObject object) {
    if (!object) return {};
    // Needs its name: it must last until GetBounds has its result, and a temporary would be gone
    // before the call.
    const engine::OwnSpace space(object->Transform());
    return GetBounds(object);
}

Bounds GetMaxBounds(AnyObject object, const Names& ignore) {
    if (!object) return {};
    std::optional<Bounds> sum;
    const Renderer* own = nullptr;
    // Unless it is marked, the object is measured here first, so it counts even when it is
    // inactive or its name is in the ignore list. A plain renderer is then handed on as the
    // exception, so MeasureTree doesn't add it again.
    if (!IgnoresBounds(object)) {
        if (const auto* procedural = object->Get<IProceduralBounds>())
            sum = procedural->GetMaxBounds(ignore);
        else if ((own = RendererOf(object)))
            sum = own->WorldBounds();
    }
    // The first box is taken as it is. Later ones need width and height, or an empty child far off
    // would stretch the sum.
    MeasureTree(*object, own, ignore, [&sum](const Bounds& bounds) {
        if (!sum)
            sum = bounds;
        else if (bounds.size.x != 0 && bounds.size.y != 0)
            sum = sum->Union(bounds);
    });
    return sum.value_or(Bounds());
}

engine::Rect GetBoundsAsRect(AnyObject object, bool max) {
    return (max ? GetMaxBounds(object) : GetBounds(object)).Flat();
}

std::vector<Bounds> GetBoundsList(AnyObject object, const Names& ignore) {
    std::vector<Bounds> all;
    if (object)
        MeasureTree(*object, RendererOf(object), ignore, [&all](const Bounds& bounds) { all.push_back(bounds); });
    return all;
}

bool Contains2D(const Bounds& bounds, engine::Vec2 point) {
    const engine::Vec3 min = bounds.Min(), max = bounds.Max();
    // Without the test of the size, the empty box that GetBounds gives for no object would contain
    // the point 0, 0.
    return !(bounds.size == engine::Vec3()) && point.x >= min.x && point.x <= max.x && point.y >= min.y &&
           point.y <= max.y;
}

bool ContainsOther2D(const Bounds& bounds, const Bounds& other) {
    // Two opposite corners are enough, since the sides of both boxes run along the axes.
    return Contains2D(bounds, other.Min().Xy()) && Contains2D(bounds, other.Max().Xy());
}

float AngleSigned(engine::Vec3 vect, engine::Vec3 other) {
    // Rounding can take the product of two unit vectors just past 1, where acos gives no number.
    const float cosine = std::clamp(vect.Normalized().Dot(other.Normalized()), -1.f, 1.f);
    const float angle = std::acos(cosine) * engine::RadiansToDegrees;
    // From (1, 0, 0) to (0, 1, 0) the cross product has z = 1, so the angle is 90; swapped, it is
    // -90.
    return vect.Cross(other).z < 0 ? -angle : angle;
}

std::string GetSortingLayer(AnyObject object) {
    if (!object) return "Default";
    const Renderer* renderer = RendererOf(object);
    return renderer ? renderer->SortingLayer() : "";
}

void SetSortingLayer(AnyObject object, const std::string& layer) {
    if (!object) return;
    if (Renderer* renderer = RendererOf(object)) renderer->SetSortingLayer(layer);
    TellMask(*object, layer);
}

void SetSortingLayerRecursively(AnyObject object, const std::string& layer) {
    ForTree(object.Get(), [&](SceneObject& each) { SetSortingLayer(each, layer); });
}

std::int32_t GetSortingOrder(AnyObject object) {
    const Renderer* renderer = RendererOf(object);
    return renderer ? renderer->SortingOrder() : 0;
}

void SetSortingOrder(AnyObject object, std::int32_t newOrder) {
    if (!object) return;
    if (Renderer* renderer = RendererOf(object)) renderer->SetSortingOrder(newOrder);
    // No layer goes along, as only the order has changed. The member is told even where there is
    // no renderer.
    TellMask(*object, {});
}

void SetSortingOrderRecursively(AnyObject object, std::int32_t newOrder) {
    // Gives the whole tree one number, so differences between parents and children are lost;
    // IncSortingOrderRecursively keeps them among the renderers it moves.
    ForTree(object.Get(), [&](SceneObject& each) { SetSortingOrder(each, newOrder); });
}

void IncSortingOrder(AnyObject object, std::int32_t increment, const RendererTest& isValidRenderer) {
    const Renderer* renderer = RendererOf(object);
    const bool counts = renderer && (!isValidRenderer || isValidRenderer(*renderer));
    // A renderer at 5 with an increment of 3 goes to 8. One that fails the test is set to 5 again,
    // which still tells the masking member.
    SetSortingOrder(object, GetSortingOrder(object) + (counts ? increment : 0));
}

void IncSortingOrderRecursively(AnyObject object, std::int32_t increment, const RendererTest& isValidRenderer) {
    ForTree(object.Get(), [&](SceneObject& each) { IncSortingOrder(each, increment, isValidRenderer); });
}

std::string GetParentSortingLayer(AnyObject object) {
    const Renderer* above = NearestAbove(object);
    return above ? above->SortingLayer() : "UI";
}

std::int32_t GetParentSortingOrder(AnyObject object) {
    const Renderer* above = NearestAbove(object);
    return above ? above->SortingOrder() : -1;
}

std::int32_t GetLowestSortingOrderInChildren(AnyObject object) {
    // Without a renderer this starts at 0, so children at 5 and 7 then give 0.
    std::int32_t lowest = GetSortingOrder(object);
    if (!object) return lowest;
    for (const auto& child : object->Children())
        if (RendererOf(*child)) lowest = std::min(lowest, GetLowestSortingOrderInChildren(*child));
    return lowest;
}

std::int32_t GetHighestSortingOrderInChildren(AnyObject object) {
    std::int32_t highest = GetSortingOrder(object);
    if (!object) return highest;
    // Goes on below children without a renderer too: under an object at -5, such a child brings 0,
    // and one at 3 below it brings 3.
    for (const auto& child : object->Children()) highest = std::max(highest, GetHighestSortingOrderInChildren(*child));
    return highest;
}

void SetLayerRecursively(AnyObject object, int layer) {
    ForTree(object.Get(), [&](SceneObject& each) { each.SetLayer(layer); });
}
void SetLayerRecursively(AnyObject object, std::string_view layer) {
    // The name is looked up once for the whole tree.
    SetLayerRecursively(object, engine::ObjectLayers::NumberOf(layer));
}

}  // namespace KestrowLib::Extensions::MiscExt
