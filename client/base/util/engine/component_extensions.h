#pragma once

#include "client/base/core/extensions/scene_object_utilities.h"

/// The components of an object that may be gone; nothing happens then.
namespace Kestrow::SDK::Behaviour::Extensions::ComponentExtensions {

using KestrowLib::Extensions::AnyObject;

template <class T>
bool HasComponent(AnyObject object) {
    return object && object->Get<T>();
}
/// None without an object.
template <class T>
T* GetOrAddComponent(AnyObject object) {
    return object ? &object->GetOrAdd<T>() : nullptr;
}

/// Now, or at the end of the frame.
template <class Components>
void DestroyAll(const Components& components, bool immediate = false) {
    for (const auto& component : components)
        immediate ? engine::SceneObject::DestroyNow(*component) : engine::SceneObject::Destroy(*component);
}
/// All of that class.
template <class T>
void DeleteComponents(AnyObject object, bool immediate = false) {
    if (object) DestroyAll(object->GetAll<T>(), immediate);
}

inline bool IsRoot(AnyObject object) { return object && !object->Parent(); }
/// Lets a root object live on when scenes are loaded; others stay with their parents.
inline void MakePersistent(AnyObject object) {
    if (object) object->MakePersistent();
}
/// "Canvas/Panel/Button"; empty without an object.
inline std::string GetSceneObjectPath(AnyObject object) { return object ? object->Path() : ""; }

}  // namespace Kestrow::SDK::Behaviour::Extensions::ComponentExtensions
