#pragma once

#include <string_view>
#include <vector>

#include "client/base/core/extensions/scene_object_utilities.h"

namespace engine {
class SpriteRenderer;
class TextRenderer;
}  // namespace engine

namespace KestrowLib {

class Button;
class CheckBox;

/// How the older screens find their parts: by the names of objects, inactive ones too. The names are a contract between
/// a class and its templates.
namespace Children {

using Extensions::AnyObject;

/// A child, or a path of names as "Body/Title", at any depth. At every level all children are looked at before what is
/// below them. None without a parent.
engine::SceneObject* Find(AnyObject parent, std::string_view name);
/// The first active object of that name.
engine::SceneObject* FindInScenes(std::string_view name);
/// Calls `visit` with each component of the active objects from the root down. Asks for no memory, unlike the lists
/// below.
template <class T, class Visitor>
void ForEach(const engine::SceneObject& root, const Visitor& visit) {
    if (!root.IsActiveInHierarchy()) return;
    for (const auto& component : root.Components())
        if (auto* found = dynamic_cast<T*>(component.get())) visit(*found);
    for (const auto& child : root.Children()) ForEach<T>(*child, visit);
}

/// A component of that object, or none.
template <class T>
T* Get(AnyObject parent, std::string_view name) {
    const engine::SceneObject* found = Find(parent, name);
    return found ? found->Get<T>() : nullptr;
}

/// The component of each direct child that has one.
template <class T>
std::vector<T*> GetAll(AnyObject parent, bool onlyActive = false) {
    std::vector<T*> all;
    if (!parent) return all;
    for (const auto& child : parent->Children())
        if (T* component = child->template Get<T>(); component && (!onlyActive || child->IsActiveInHierarchy()))
            all.push_back(component);
    return all;
}

/// Of all that is below it, each object before its children; with a name only of objects that bear it.
template <class T>
std::vector<T*> GetAllRecursive(AnyObject parent, bool onlyActive = false, std::string_view name = {}) {
    std::vector<T*> all;
    if (!parent) return all;
    for (const auto& child : parent->Children()) {
        T* component = child->template Get<T>();
        if (component && (!onlyActive || child->IsActiveInHierarchy()) && (name.empty() || child->Name() == name))
            all.push_back(component);
        const auto below = GetAllRecursive<T>(*child, onlyActive, name);
        all.insert(all.end(), below.begin(), below.end());
    }
    return all;
}

/// The nearest objects with such components, so many levels deep: a child without one is looked through, one that is
/// off hides what is below it.
template <class T>
std::vector<T*> GetNearest(AnyObject parent, int depth = 1, bool includeInactive = false, bool includeSelf = false) {
    std::vector<T*> all;
    if (!parent) return all;
    const auto add = [&all](const std::vector<T*>& more) { all.insert(all.end(), more.begin(), more.end()); };
    if (includeSelf && parent->IsActiveInHierarchy()) add(parent->template GetAll<T>());
    if (depth <= 0) return all;
    for (const auto& child : parent->Children()) {
        const std::vector<T*> own = child->template GetAll<T>();
        if (own.empty()) {
            add(GetNearest<T>(*child, depth));
        } else if (includeInactive || child->IsActiveInHierarchy()) {
            add(own);
            if (depth >= 2) add(GetNearest<T>(*child, depth - 1));
        }
    }
    return all;
}

}  // namespace Children
}  // namespace KestrowLib
