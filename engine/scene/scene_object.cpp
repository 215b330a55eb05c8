#include "engine/scene/scene_object.h"

#include <algorithm>

#include "engine/app/application.h"
#include "engine/scene/scene.h"
#include "engine/scene/scene_manager.h"

namespace engine {
namespace {

SceneManager& Scenes() { return Application::Current().Scenes(); }

}  // namespace

SceneObject::SceneObject(std::string name) : name_(std::move(name)), transform_(new engine::Transform(*this)) {
    static std::int32_t lastId = 0;
    instanceId_ = ++lastId;
}

SceneObject::~SceneObject() = default;

void SceneObject::Describe(ClassBuilder<SceneObject>& type) {
    type.Property("active", &SceneObject::IsActive, &SceneObject::SetActive);
}

SceneObject& SceneObject::Create(std::string name) {
    auto object = std::shared_ptr<SceneObject>(new SceneObject(std::move(name)));
    engine::Scene& scene = Scenes().Active();
    scene.roots_.push_back(object);
    object->scene_ = &scene;
    object->RefreshActive();
    return *object;
}

SceneObject& SceneObject::Create(std::string name, SceneObject& parent) {
    SceneObject& object = Create(std::move(name));
    object.SetParent(&parent, false);
    return object;
}

void SceneObject::SetActive(bool active) {
    if (active_ == active) return;
    active_ = active;
    RefreshActive();
}

void SceneObject::RefreshActive() {
    std::vector<std::shared_ptr<SceneObject>> changed;
    SpreadActive(changed);
    for (const auto& object : changed)
        if (!object->IsDestroyed()) object->RefreshComponents();
}

void SceneObject::SpreadActive(std::vector<std::shared_ptr<SceneObject>>& changed) {
    const bool inHierarchy = active_ && scene_ && (!parent_ || parent_->activeInHierarchy_);
    if (inHierarchy == activeInHierarchy_) return;
    activeInHierarchy_ = inHierarchy;
    changed.push_back(shared_from_this());
    for (const auto& child : children_) child->SpreadActive(changed);
}

void SceneObject::WakeTrees(const std::vector<std::shared_ptr<SceneObject>>& roots) {
    // All switches are right before the first hook looks around.
    std::vector<std::shared_ptr<SceneObject>> woken;
    for (const auto& root : roots) {
        root->EndSleep();
        root->SpreadActive(woken);
    }
    for (const auto& object : woken)
        if (!object->IsDestroyed()) object->RefreshComponents();
}

void SceneObject::EndSleep() {
    asleep_ = false;
    for (const auto& child : children_) child->EndSleep();
}

void SceneObject::RefreshComponents() {
    if (asleep_) return;
    const auto components = components_;  // a hook may add or remove some
    for (const auto& component : components) {
        if (component->IsDestroyed()) continue;
        if (activeInHierarchy_ && !component->created_) {
            component->created_ = true;
            RunHook(*component, "Created", [&] { component->Created(); });
        }
        if (!activeInHierarchy_) component->StopRoutines();
        const bool runs = activeInHierarchy_ && component->enabled_ && component->created_ && !component->IsDestroyed();
        if (runs == component->running_) continue;
        component->running_ = runs;
        if (runs) Scenes().List(*component);
        RunHook(*component, "EnabledChanged", [&] { component->EnabledChanged(runs); });
    }
}

void SceneObject::Attach(std::shared_ptr<Component> component, const Type& type) {
    component->object_ = this;
    component->type_ = &type;
    components_.push_back(std::move(component));
    RefreshComponents();
}

Component& SceneObject::Add(const Type& type) {
    auto component = std::dynamic_pointer_cast<Component>(type.Create());
    if (!component) throw EngineException("'" + type.FullName() + "' is not a component");
    Component& added = *component;
    Attach(std::move(component), type);
    return added;
}

std::vector<std::shared_ptr<SceneObject>>& SceneObject::Siblings() const {
    return parent_ ? parent_->children_ : scene_->roots_;
}

void SceneObject::SetParent(SceneObject* parent, bool keepWorldPlace) {
    if (parent == parent_) return;
    for (const SceneObject* above = parent; above; above = above->parent_)
        if (above == this) throw EngineException("'" + name_ + "' can't become a child of its own descendant");

    const Vec3 position = transform_->Position();
    const Rotation rotation = transform_->WorldRotation();
    const Vec3 scale = transform_->WorldScale();

    auto& siblings = Siblings();
    const auto place = std::find_if(siblings.begin(), siblings.end(), [&](auto& o) { return o.get() == this; });
    const auto self = *place;
    siblings.erase(place);
    parent_ = parent;
    SetScene(parent ? parent->scene_ : scene_ ? scene_ : &Scenes().Active());
    Siblings().push_back(self);
    transform_->dirty_ = false;  // so that the mark reaches the children
    transform_->MarkMoved();
    transform_->ParentChanged();

    if (keepWorldPlace) {
        transform_->SetPosition(position);
        transform_->SetWorldRotation(rotation);
        const Vec3 outer = parent ? parent->transform_->WorldScale() : Vec3{1, 1, 1};
        const auto divide = [](float a, float b) { return b == 0 ? a : a / b; };
        transform_->SetLocalScale({divide(scale.x, outer.x), divide(scale.y, outer.y), divide(scale.z, outer.z)});
    }
    RefreshActive();
}

void SceneObject::SetScene(engine::Scene* scene) {
    scene_ = scene;
    for (const auto& child : children_) child->SetScene(scene);
}

SceneObject* SceneObject::FindChild(std::string_view path) const {
    const std::size_t slash = path.find('/');
    for (const auto& child : children_) {
        if (child->name_ != path.substr(0, slash)) continue;
        if (slash == std::string_view::npos) return child.get();
        if (SceneObject* found = child->FindChild(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

SceneObject* SceneObject::FindDescendant(std::string_view name) const {
    for (const auto& child : children_) {
        if (child->name_ == name) return child.get();
        if (SceneObject* found = child->FindDescendant(name)) return found;
    }
    return nullptr;
}

std::size_t SceneObject::SiblingIndex() const {
    const auto& siblings = Siblings();
    return std::size_t(std::find_if(siblings.begin(), siblings.end(), [&](auto& o) { return o.get() == this; }) -
                       siblings.begin());
}

void SceneObject::SetSiblingIndex(std::size_t index) {
    auto& siblings = Siblings();
    const auto place = siblings.begin() + std::ptrdiff_t(SiblingIndex());
    const auto self = *place;
    siblings.erase(place);
    siblings.insert(siblings.begin() + std::ptrdiff_t(std::min(index, siblings.size())), self);
}

std::string SceneObject::Path() const { return parent_ ? parent_->Path() + "/" + name_ : name_; }

void SceneObject::MakePersistent() {
    engine::Scene* persistent = Scenes().persistent_.get();
    if (parent_ || scene_ == persistent) return;
    auto& siblings = Siblings();
    const auto place = siblings.begin() + std::ptrdiff_t(SiblingIndex());
    persistent->roots_.push_back(*place);
    siblings.erase(place);
    SetScene(persistent);
}

bool SceneObject::IsPersistent() const { return scene_ && scene_ == Scenes().persistent_.get(); }

void SceneObject::Destroy(float delay) {
    Scenes().doomed_.push_back({this, {}, Application::Current().Clock().PreciseTime() + delay});
}

void SceneObject::Destroy(Component& component) {
    Scenes().doomed_.push_back({{}, &component, Application::Current().Clock().PreciseTime()});
}

void SceneObject::DestroyNow() {
    if (IsDestroyed()) return;
    active_ = false;
    RefreshActive();  // all of the tree is told "disabled" first
    TellDestroyed();
    if (!scene_ && !parent_) return EndWatchOfTree();  // a template, owned by whoever loaded it
    auto& siblings = Siblings();
    const auto place = std::find_if(siblings.begin(), siblings.end(), [&](auto& o) { return o.get() == this; });
    if (place == siblings.end()) return;
    Scenes().Bury(*place);
    siblings.erase(place);
    EndWatchOfTree();
}

void SceneObject::TellDestroyed() {
    const auto components = components_;
    for (const auto& component : components)
        if (component->created_ && !component->IsDestroyed())
            RunHook(*component, "Destroyed", [&] { component->Destroyed(); });
    const auto children = children_;
    for (const auto& child : children) child->TellDestroyed();
}

void SceneObject::EndWatchOfTree() {
    for (const auto& component : components_) component->EndWatch();
    for (const auto& child : children_) child->EndWatchOfTree();
    transform_->EndWatch();
    EndWatch();
}

void SceneObject::Remove(Component& component) {
    if (component.IsDestroyed()) return;
    component.SetEnabled(false);
    if (component.created_) RunHook(component, "Destroyed", [&] { component.Destroyed(); });
    component.StopRoutines();
    component.EndWatch();
    const auto place =
        std::find_if(components_.begin(), components_.end(), [&](auto& c) { return c.get() == &component; });
    if (place == components_.end()) return;
    Scenes().Bury(*place);
    components_.erase(place);
}

}  // namespace engine
