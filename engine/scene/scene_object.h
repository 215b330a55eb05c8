#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "engine/scene/transform.h"
#include "engine/types/type_of.h"

namespace engine {

class Canvas;
class CanvasGroup;
class Mask;
class Raised;
class Renderer;
class Scene;
class SceneManager;

/// The components of an object that matter for drawing, so that a frame needn't search for them. They enter themselves
/// while they are on.
struct DrawRoles {
    Renderer* renderer = nullptr;
    Canvas* canvas = nullptr;
    CanvasGroup* group = nullptr;
    Mask* mask = nullptr;
    const Raised* raised = nullptr;
};

/// A node of a scene: a name, a place and the components that make it do something. Its scene or its parent owns it;
/// everybody else holds a Ref.
class SceneObject : public virtual Tracked, public std::enable_shared_from_this<SceneObject> {
public:
    /// A root object of the active scene.
    static SceneObject& Create(std::string name);
    static SceneObject& Create(std::string name, SceneObject& parent);
    ~SceneObject() override;
    static void Describe(ClassBuilder<SceneObject>& type);

    const std::string& Name() const { return name_; }
    void SetName(std::string name) { name_ = std::move(name); }
    const std::string& Tag() const { return tag_; }
    void SetTag(std::string tag) { tag_ = std::move(tag); }
    int Layer() const { return layer_; }
    void SetLayer(int layer) { layer_ = layer; }
    /// Never used twice in one run.
    std::int32_t InstanceId() const { return instanceId_; }

    /// The object's own switch.
    bool IsActive() const { return active_; }
    /// On, as are all of its ancestors.
    bool IsActiveInHierarchy() const { return activeInHierarchy_; }
    void SetActive(bool active);
    bool IsDestroyed() const { return !IsWatchable(); }

    engine::Transform& Transform() const { return *transform_; }
    /// Replaces the plain transform before anything refers to it (canvas rectangles do so).
    template <class T>
    T& MakeTransform();

    // Components, in order of addition. By class or by interface.
    template <class T>
    T& Add();
    Component& Add(const Type& type);
    template <class T>
    T* Get() const;
    template <class T>
    T& GetOrAdd();
    template <class T>
    std::vector<T*> GetAll() const;
    /// Depth first, the parent before its children.
    template <class T>
    std::vector<T*> GetAllInTree(bool alsoInactive = false) const;
    /// On this object or the nearest ancestor.
    template <class T>
    T* GetInAncestors() const;
    const std::vector<std::shared_ptr<Component>>& Components() const { return components_; }

    // The tree.
    SceneObject* Parent() const { return parent_; }
    /// None makes it a root object.
    void SetParent(SceneObject* parent, bool keepWorldPlace = true);
    const std::vector<std::shared_ptr<SceneObject>>& Children() const { return children_; }
    SceneObject* FindChild(std::string_view path) const;       ///< a direct child, or a path a/b
    SceneObject* FindDescendant(std::string_view name) const;  ///< at any depth, the first found
    std::size_t SiblingIndex() const;
    void SetSiblingIndex(std::size_t index);
    /// Names from the root down, with "/" between.
    std::string Path() const;

    engine::DrawRoles& DrawRoles() { return drawRoles_; }
    const engine::DrawRoles& DrawRoles() const { return drawRoles_; }

    /// None while it outlives scenes.
    engine::Scene* Scene() const { return scene_; }
    /// Lives on when scenes are loaded. Only for root objects.
    void MakePersistent();
    bool IsPersistent() const;
    /// Not saved, not listed, never released by clean-ups.
    bool IsHidden() const { return hidden_; }
    void SetHidden(bool hidden) { hidden_ = hidden; }

    /// At the end of the frame, or after so many seconds. Until then it lives on.
    void Destroy(float delay = 0);
    /// The whole tree, now. Afterwards every reference to it reads as none.
    void DestroyNow();
    static void Destroy(Component& component);
    static void DestroyNow(Component& component) { component.Object().Remove(component); }

private:
    friend class Component;
    friend class ObjectCopier;
    friend class SceneManager;
    friend class SceneReader;
    friend class engine::Scene;

    explicit SceneObject(std::string name);
    void Attach(std::shared_ptr<Component> component, const Type& type);
    void RefreshActive();  ///< of this tree, after a switch was turned or a parent changed
    void SpreadActive(std::vector<std::shared_ptr<SceneObject>>& changed);
    static void WakeTrees(const std::vector<std::shared_ptr<SceneObject>>& roots);
    void EndSleep();
    void RefreshComponents();  ///< creates, enables and disables what is due
    void SetScene(engine::Scene* scene);
    std::vector<std::shared_ptr<SceneObject>>& Siblings() const;
    void TellDestroyed();
    void EndWatchOfTree();
    void Remove(Component& component);

    std::string name_;
    std::string tag_ = "Untagged";
    int layer_ = 0;
    std::int32_t instanceId_;
    bool active_ = true;
    bool activeInHierarchy_ = false;
    bool hidden_ = false;
    bool asleep_ = false;  ///< being built: nothing wakes before all of it is there
    SceneObject* parent_ = nullptr;
    engine::Scene* scene_ = nullptr;
    engine::DrawRoles drawRoles_;
    std::unique_ptr<engine::Transform> transform_;
    std::vector<std::shared_ptr<Component>> components_;
    std::vector<std::shared_ptr<SceneObject>> children_;
};

template <class T>
T& SceneObject::MakeTransform() {
    if (auto* present = dynamic_cast<T*>(transform_.get())) return *present;
    auto made = std::make_unique<T>(*this);
    made->SetLocalPosition(transform_->LocalPosition());
    made->SetLocalRotation(transform_->LocalRotation());
    made->SetLocalScale(transform_->LocalScale());
    transform_ = std::move(made);
    return static_cast<T&>(*transform_);
}

template <class T>
T& SceneObject::Add() {
    auto component = std::make_shared<T>();
    T& added = *component;
    Attach(std::move(component), TypeOf<T>());
    return added;
}

template <class T>
T* SceneObject::Get() const {
    for (const auto& component : components_)
        if (auto* found = dynamic_cast<T*>(component.get())) return found;
    return nullptr;
}

template <class T>
T& SceneObject::GetOrAdd() {
    T* present = Get<T>();
    return present ? *present : Add<T>();
}

template <class T>
std::vector<T*> SceneObject::GetAll() const {
    std::vector<T*> all;
    for (const auto& component : components_)
        if (auto* found = dynamic_cast<T*>(component.get())) all.push_back(found);
    return all;
}

template <class T>
std::vector<T*> SceneObject::GetAllInTree(bool alsoInactive) const {
    if (!alsoInactive && !activeInHierarchy_) return {};
    std::vector<T*> all = GetAll<T>();
    for (const auto& child : children_) {
        const auto below = child->GetAllInTree<T>(alsoInactive);
        all.insert(all.end(), below.begin(), below.end());
    }
    return all;
}

template <class T>
T* SceneObject::GetInAncestors() const {
    for (const SceneObject* object = this; object; object = object->parent_)
        if (T* found = object->Get<T>()) return found;
    return nullptr;
}

template <class T>
T* Component::Get() const {
    return object_->Get<T>();
}

}  // namespace engine
