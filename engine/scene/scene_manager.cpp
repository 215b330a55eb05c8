#include "engine/scene/scene_manager.h"

#include <algorithm>

#include "engine/app/application.h"
#include "engine/assets/packaged_files.h"
#include "engine/console/console.h"
#include "engine/scene/object_copier.h"
#include "engine/scene/rect_transform.h"
#include "engine/scene/scene_reader.h"

namespace engine {
namespace {

constexpr unsigned PassBits[] = {1, 2, 4};

std::string SceneFile(const std::string& name) { return "scenes/" + name + ".json"; }

template <class Fits>
SceneObject* FirstThat(SceneObject& object, bool alsoInactive, const Fits& fits) {
    if (!alsoInactive && !object.IsActiveInHierarchy()) return nullptr;
    if (fits(object)) return &object;
    for (const auto& child : object.Children())
        if (SceneObject* found = FirstThat(*child, alsoInactive, fits)) return found;
    return nullptr;
}

/// Compares the names from the last one up.
bool IsAt(const SceneObject* object, std::string_view path) {
    for (; object; object = object->Parent()) {
        const std::size_t slash = path.rfind('/');
        if (slash == std::string_view::npos) return object->Name() == path;
        if (object->Name() != path.substr(slash + 1)) return false;
        path = path.substr(0, slash);
        if (path.empty()) return !object->Parent();
    }
    return false;
}

}  // namespace

void LogHookFailure(const Component& component, const char* name, const std::exception& error) {
    LogException("'" + component.Object().Path() + "', " + component.GetType().Name() + "." + name + ": " +
                 error.what());
}

void RunHook(const Component& component, const char* name, const std::function<void()>& hook) {
    try {
        hook();
    } catch (const std::exception& e) {
        LogHookFailure(component, name, e);
    }
}

SceneManager::SceneManager() : persistent_(std::make_shared<Scene>("")) {
    scenes_.push_back(std::make_shared<Scene>("Start"));
    active_ = scenes_.front().get();
}

SceneManager::~SceneManager() = default;

Scene* SceneManager::Find(std::string_view name) const {
    for (const auto& scene : scenes_)
        if (scene->Name() == name) return scene.get();
    return nullptr;
}

SceneObject* SceneManager::FindObject(std::string_view path, bool alsoInactive) const {
    SceneObject* found = nullptr;
    ForEachRoot([&](SceneObject& root) {
        found = FirstThat(root, alsoInactive, [&](const SceneObject& object) { return IsAt(&object, path); });
        return found != nullptr;
    });
    return found;
}

std::shared_ptr<SceneOperation> SceneManager::Enqueue(const std::string& name, bool replace) {
    if (!PackagedFileExists(SceneFile(name))) {
        LogError("There is no scene '" + name + "'");
        return nullptr;
    }
    auto operation = std::make_shared<SceneOperation>();
    pending_.push_back({operation, name, replace ? Pending::Replace : Pending::Add});
    return operation;
}

std::shared_ptr<SceneOperation> SceneManager::Load(const std::string& name) { return Enqueue(name, true); }
std::shared_ptr<SceneOperation> SceneManager::LoadAdditive(const std::string& name) { return Enqueue(name, false); }

std::shared_ptr<SceneOperation> SceneManager::Unload(Scene& scene) {
    auto operation = std::make_shared<SceneOperation>();
    operation->scene_ = &scene;
    pending_.push_back({operation, scene.Name(), Pending::Remove});
    return operation;
}

Scene* SceneManager::LoadNow(const std::string& name) {
    if (!PackagedFileExists(SceneFile(name))) {
        LogError("There is no scene '" + name + "'");
        return nullptr;
    }
    const auto old = scenes_;
    for (auto scene = old.rbegin(); scene != old.rend(); ++scene) DestroyScene(*scene);
    return Build(name);
}

Scene* SceneManager::Build(const std::string& name) {
    const auto scene = std::make_shared<Scene>(name);
    scenes_.push_back(scene);
    if (scenes_.size() == 1) active_ = scene.get();
    SceneReader reader(SceneFile(name));
    scene->roots_ = reader.Read();
    for (const auto& root : scene->roots_) root->SetScene(scene.get());
    SceneObject::WakeTrees(std::vector(scene->roots_));
    return scene.get();
}

void SceneManager::DestroyScene(const std::shared_ptr<Scene>& scene) {
    while (!scene->roots_.empty()) scene->roots_.front()->DestroyNow();
    std::erase(scenes_, scene);
    scene->EndWatch();
    Bury(scene);
    if (active_ != scene.get()) return;
    if (scenes_.empty())
        active_ = persistent_.get();  // until the next one is there
    else
        active_ = scenes_.front().get();
}

SceneObject& SceneManager::Clone(const SceneObject& original, SceneObject* parent) {
    const auto copy = CopyTree(original);
    if (parent) {
        copy->parent_ = parent;
        parent->children_.push_back(copy);
        copy->SetScene(parent->scene_);
        if (auto* rectangle = copy->Transform().AsRect()) rectangle->ParentChanged();
    } else {
        active_->roots_.push_back(copy);
        copy->SetScene(active_);
    }
    SceneObject::WakeTrees({copy});
    return *copy;
}

void SceneManager::List(Component& component) {
    if (!component.started_) firstFrames_.push_back(&component);
    for (int pass = 0; pass < 3; ++pass) {
        if (component.listed_ & PassBits[pass] || !(component.passes_ & PassBits[pass])) continue;
        component.listed_ |= PassBits[pass];
        joining_[pass].push_back(&component);
    }
}

void SceneManager::FirstFrames() {
    const auto due = std::exchange(firstFrames_, {});
    for (const Ref<Component>& ref : due) {
        Component* component = ref.Get();
        if (!component || component->started_) continue;
        if (!component->running_) continue;  // listed again when it is switched on
        component->started_ = true;
        RunHook(*component, "FirstFrame", [&] { component->FirstFrame(); });
    }
}

void SceneManager::Pass(int pass) {
    static constexpr const char* Names[] = {"FixedStep", "Frame", "LateFrame"};
    auto& list = lists_[pass];
    const unsigned bit = PassBits[pass];
    for (Component* component : joining_[pass]) {
        const auto behind =
            std::upper_bound(list.begin(), list.end(), component,
                             [](const Component* a, const Component* b) { return a->PassOrder() < b->PassOrder(); });
        list.insert(behind, component);
    }
    joining_[pass].clear();

    for (std::size_t i = 0; i < list.size(); ++i) {
        Component& component = *list[i];
        if (!component.running_ || !(component.passes_ & bit) || !component.started_) continue;
        try {
            if (pass == 0)
                component.FixedStep();
            else if (pass == 1)
                component.Frame();
            else
                component.LateFrame();
        } catch (const std::exception& e) {
            LogHookFailure(component, Names[pass], e);
        }
    }
    std::erase_if(list, [bit](Component* component) {
        const bool stays = component->running_ && (component->passes_ & bit);
        if (!stays) component->listed_ &= ~bit;
        return !stays;
    });
}

void SceneManager::EndFrame() {
    DestroyDue();
    const auto pending = std::exchange(pending_, {});
    for (const Pending& request : pending) {
        if (request.kind == Pending::Remove) {
            Scene* scene = request.operation->scene_.Get();
            const auto held =
                std::find_if(scenes_.begin(), scenes_.end(), [&](auto& s) { return scene && s.get() == scene; });
            if (held != scenes_.end()) DestroyScene(std::shared_ptr<Scene>(*held));
        } else {
            request.operation->scene_ = request.kind == Pending::Replace ? LoadNow(request.name) : Build(request.name);
        }
        request.operation->progress_ = 1;
        request.operation->done_.Complete();
    }
    // Nothing of this frame is on the call stack any more. What the dead release now may bury others.
    while (!graveyard_.empty()) {
        const auto gone = [](Component* component) { return component->IsDestroyed(); };
        for (int pass = 0; pass < 3; ++pass) {
            std::erase_if(lists_[pass], gone);
            std::erase_if(joining_[pass], gone);
        }
        auto dead = std::exchange(graveyard_, {});
        dead.clear();
    }
}

void SceneManager::DestroyDue() {
    const double now = Application::Current().Clock().PreciseTime();
    for (std::size_t i = 0; i < doomed_.size();) {
        if (doomed_[i].due > now) {
            ++i;
            continue;
        }
        const Doomed due = doomed_[i];
        doomed_.erase(doomed_.begin() + std::ptrdiff_t(i));
        if (SceneObject* object = due.object.Get()) object->DestroyNow();
        if (Component* component = due.component.Get()) component->Object().Remove(*component);
    }
}

template <class Hook>
void SceneManager::TellAll(const char* name, Hook hook) {
    for (Component* component : FindAll<Component>()) {
        if (component->created_ && !component->IsDestroyed()) RunHook(*component, name, [&] { hook(*component); });
    }
}

void SceneManager::TellPause(bool paused) {
    TellAll("PauseChanged", [paused](Component& component) { component.PauseChanged(paused); });
}

void SceneManager::TellFocus(bool focused) {
    TellAll("FocusChanged", [focused](Component& component) { component.FocusChanged(focused); });
}

void SceneManager::TellQuit() {
    TellAll("Quitting", [](Component& component) { component.Quitting(); });
}

void SceneManager::Clear() {
    pending_.clear();
    const auto scenes = scenes_;
    for (auto scene = scenes.rbegin(); scene != scenes.rend(); ++scene) DestroyScene(*scene);
    active_ = persistent_.get();
    while (!persistent_->roots_.empty()) persistent_->roots_.front()->DestroyNow();
    doomed_.clear();
    firstFrames_.clear();
    EndFrame();
}

}  // namespace engine
