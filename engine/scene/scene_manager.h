#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/scene/scene.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/task.h"

namespace engine {

/// A scene that is being loaded or unloaded. Awaiting `Done()` goes on once its objects are awake.
class SceneOperation {
public:
    float Progress() const { return progress_; }
    bool IsDone() const { return done_.IsDone(); }
    Task<> Done() const { return done_.Task(); }
    /// The loaded scene; none before it is done, and after it was unloaded again.
    engine::Scene* Scene() const { return scene_.Get(); }

private:
    friend class SceneManager;
    float progress_ = 0;
    Ref<engine::Scene> scene_;
    CompletionSource<> done_;
};

/// The loaded scenes, and the turns that their components get in every frame.
class SceneManager {
public:
    SceneManager();
    ~SceneManager();
    SceneManager(const SceneManager&) = delete;

    /// The scene that new objects belong to.
    Scene& Active() const { return *active_; }
    void SetActive(Scene& scene) { active_ = &scene; }
    /// In the order in which they were loaded.
    const std::vector<std::shared_ptr<Scene>>& Scenes() const { return scenes_; }
    Scene* Find(std::string_view name) const;

    /// Replaces all scenes at the end of this frame, the newest first: one that was added may stand on those before it.
    /// The old objects are gone before the first new one wakes. None when there is no such scene.
    std::shared_ptr<SceneOperation> Load(const std::string& name);
    /// Beside the others; several of one name may be loaded.
    std::shared_ptr<SceneOperation> LoadAdditive(const std::string& name);
    std::shared_ptr<SceneOperation> Unload(Scene& scene);
    /// At once, within the call.
    Scene* LoadNow(const std::string& name);

    // Searches through all scenes and the persistent objects, in order, among active objects.
    /// By its name, or by the end of its path: "Footer/Play" is a Play whose parent is a Footer. "/" at the beginning
    /// stands for the root.
    SceneObject* FindObject(std::string_view path, bool alsoInactive = false) const;
    template <class T>
    T* FindFirst(bool alsoInactive = false) const;
    template <class T>
    std::vector<T*> FindAll(bool alsoInactive = false) const;
    /// All root objects, until the visitor answers true.
    template <class Visitor>
    void ForEachRoot(Visitor visit) const;

    /// A copy with all children and components. References inside the original point into the copy. It wakes within
    /// this call, when it is active; services of the copy's components are injected before that.
    SceneObject& Clone(const SceneObject& original, SceneObject* parent = nullptr);

    // The frame, called by the application.
    void FixedPass() { Pass(0); }
    void FirstFrames();
    void FramePass() { Pass(1); }
    void LatePass() { Pass(2); }
    void EndFrame();  ///< destroys what is due, then loads and unloads
    void TellPause(bool paused);
    void TellFocus(bool focused);
    void TellQuit();
    /// Ends everything, persistent objects too.
    void Clear();

private:
    friend class SceneObject;
    friend class Component;

    struct Doomed {
        Ref<SceneObject> object;
        Ref<Component> component;
        double due;
    };
    struct Pending {
        std::shared_ptr<SceneOperation> operation;
        std::string name;
        enum { Replace, Add, Remove } kind;
    };

    void List(Component& component);
    void Pass(int pass);
    void Bury(std::shared_ptr<Tracked> dead) { graveyard_.push_back(std::move(dead)); }
    void DestroyDue();
    std::shared_ptr<SceneOperation> Enqueue(const std::string& name, bool replace);
    Scene* Build(const std::string& name);
    void DestroyScene(const std::shared_ptr<Scene>& scene);
    template <class Hook>
    void TellAll(const char* name, Hook hook);

    std::vector<std::shared_ptr<Scene>> scenes_;
    std::shared_ptr<Scene> persistent_;
    Scene* active_ = nullptr;
    std::vector<Component*> lists_[3];
    std::vector<Component*> joining_[3];
    std::vector<Ref<Component>> firstFrames_;
    std::vector<Doomed> doomed_;
    std::vector<Pending> pending_;
    std::vector<std::shared_ptr<Tracked>> graveyard_;  ///< dead, but perhaps still on the call stack
};

/// Runs one hook; what it throws is logged with the name of the object and goes no further.
void LogHookFailure(const Component& component, const char* name, const std::exception& error);
void RunHook(const Component& component, const char* name, const std::function<void()>& hook);

template <class Visitor>
void SceneManager::ForEachRoot(Visitor visit) const {
    for (const auto& scene : scenes_)
        for (const auto& root : scene->Roots())
            if (visit(*root)) return;
    for (const auto& root : persistent_->Roots())
        if (visit(*root)) return;
}

template <class T>
std::vector<T*> SceneManager::FindAll(bool alsoInactive) const {
    std::vector<T*> all;
    ForEachRoot([&](SceneObject& root) {
        const auto found = root.GetAllInTree<T>(alsoInactive);
        all.insert(all.end(), found.begin(), found.end());
        return false;
    });
    return all;
}

template <class T>
T* SceneManager::FindFirst(bool alsoInactive) const {
    T* first = nullptr;
    ForEachRoot([&](SceneObject& root) {
        const auto found = root.GetAllInTree<T>(alsoInactive);
        if (!found.empty()) first = found.front();
        return first != nullptr;
    });
    return first;
}

}  // namespace engine
