#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/scene/scene_object.h"

namespace engine {
class AudioSource;
class Renderer;
}  // namespace engine

namespace KestrowLib::Extensions {

/// A scene object, however the caller holds it: as itself, by one of its components, by a pointer or a Ref to either.
/// None once it is destroyed.
class AnyObject {
public:
    AnyObject(std::nullptr_t) {}
    AnyObject(engine::SceneObject* object) : object_(object && !object->IsDestroyed() ? object : nullptr) {}
    AnyObject(engine::SceneObject& object) : AnyObject(&object) {}
    AnyObject(const engine::Component* component)
        : AnyObject(component && !component->IsDestroyed() ? &component->Object() : nullptr) {}
    AnyObject(const engine::Component& component) : AnyObject(&component) {}
    template <class T>
    AnyObject(const engine::Ref<T>& ref) : AnyObject(ref.Get()) {}

    engine::SceneObject* Get() const { return object_; }
    explicit operator bool() const { return object_; }
    engine::SceneObject* operator->() const { return object_; }
    engine::SceneObject& operator*() const { return *object_; }

private:
    engine::SceneObject* object_ = nullptr;
};

/// What the older screens do with objects and whole trees of them. Nothing happens without an object, and questions get
/// the answer that is said here. "Recursively" means the object and all below it, inactive ones too.
namespace MiscExt {

// Seen or not.

void SetActive(AnyObject object, bool active);
/// Its own switch; false without an object.
bool IsActive(AnyObject object);
/// Switches its renderer.
void SetVisible(AnyObject object, bool visible);
/// A camera sees its renderer, or that of a child when it has none itself.
bool IsVisible(AnyObject object);
/// What it shows with all below it lies in the main camera's view.
bool InCamera(AnyObject object);
/// False for a sound that is gone.
bool isPlayingSafe(const engine::Ref<const engine::AudioSource>& audio);

// Boxes in the world.

using Names = std::vector<std::string>;

/// It is marked not to count for the boxes around it, see IIgnoreBounds.
bool IgnoresBounds(AnyObject object);
/// Of its own renderer; its position without one.
engine::Bounds GetBounds(AnyObject object);
/// The same in its own space: also while a popup that is still growing has no size. For placing what lies on it.
engine::Bounds GetLocalBounds(AnyObject object);
/// Of all that is seen from it down, but for the objects of these names. What has no area counts only if nothing has.
engine::Bounds GetMaxBounds(AnyObject object, const Names& ignore = {});
/// Either of the two, seen from the front.
engine::Rect GetBoundsAsRect(AnyObject object, bool max = true);
/// One for each renderer below it.
std::vector<engine::Bounds> GetBoundsList(AnyObject object, const Names& ignore = {});

/// Edges included, depth aside; never in a box without size.
bool Contains2D(const engine::Bounds& bounds, engine::Vec2 point);
bool ContainsOther2D(const engine::Bounds& bounds, const engine::Bounds& other);
/// In degrees, from -180 to 180; counter-clockwise is positive.
float AngleSigned(engine::Vec3 vect, engine::Vec3 other);

// Who is drawn in front of whom.

/// "Default" without an object, empty without a renderer.
std::string GetSortingLayer(AnyObject object);
void SetSortingLayer(AnyObject object, const std::string& layer);
void SetSortingLayerRecursively(AnyObject object, const std::string& layer);
/// 0 without a renderer.
std::int32_t GetSortingOrder(AnyObject object);
void SetSortingOrder(AnyObject object, std::int32_t newOrder);
void SetSortingOrderRecursively(AnyObject object, std::int32_t newOrder);

using RendererTest = std::function<bool(const engine::Renderer&)>;
/// Adds to the order of its renderer, if that passes the test.
void IncSortingOrder(AnyObject object, std::int32_t increment, const RendererTest& isValidRenderer = {});
void IncSortingOrderRecursively(AnyObject object, std::int32_t increment, const RendererTest& isValidRenderer = {});

/// Of the nearest active ancestor that shows a picture or a text; "UI" and -1 without one.
std::string GetParentSortingLayer(AnyObject object);
std::int32_t GetParentSortingOrder(AnyObject object);
/// Children without a renderer hide what is below them.
std::int32_t GetLowestSortingOrderInChildren(AnyObject object);
/// Children without a renderer count as 0.
std::int32_t GetHighestSortingOrderInChildren(AnyObject object);

/// By number or by name, see engine::ObjectLayers.
void SetLayerRecursively(AnyObject object, int layer);
void SetLayerRecursively(AnyObject object, std::string_view layer);

}  // namespace MiscExt
}  // namespace KestrowLib::Extensions
