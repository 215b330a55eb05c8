#pragma once

#include <concepts>
#include <string>
#include <type_traits>

#include "client/base/core/behaviour/server_listeners.h"
#include "client/base/core/events/global_listeners.h"
#include "client/base/core/react/event.h"
#include "engine/app/application.h"
#include "engine/scene/component.h"

namespace KestrowLib {

/// Where the one instance comes from is chosen by a flag class: only the markers that it derives from count.
struct PersistentSingletonFlag {};
struct ICanNotSpawn {};
struct IHideInHierarchy {};
struct IReuseSceneObject {};
struct ShowInHierarchy : PersistentSingletonFlag {};                      ///< made on an object of its own
struct ShowInHierarchyNoSpawn : ShowInHierarchy, ICanNotSpawn {};         ///< a scene has to bring it
struct HideInHierarchy : PersistentSingletonFlag, IHideInHierarchy {};    ///< made on a hidden object
struct ReuseSceneObject : PersistentSingletonFlag, IReuseSceneObject {};  ///< made on one object for all of these

/// What persistent singletons of all classes share; see PersistentSingleton.
class PersistentSingletonBase : public engine::Component, protected Events::GlobalListeners, protected ServerListeners {
public:
    /// False once its class has shut down.
    virtual bool IsAlive() const { return !Class().isDead; }

protected:
    /// Kept once for each concrete class while the application runs.
    struct ClassState {
        engine::Ref<PersistentSingletonBase> instance;
        bool isDead = false;
        bool isReady = false;
        Kestrow::SDK::React::Event<> onPostAwake, onPostStart;
    };
    struct Rules {
        bool noSpawn, hide, reuseSceneObject;
    };

    /// Its services are there. Call the base's.
    virtual void OnAwake();
    /// Before its first frame.
    virtual void OnStart() {}
    virtual void OnLateUpdate() {}
    virtual void OnAppQuit() {}
    virtual void OnPause(bool) {}
    virtual void OnFocus(bool) {}
    virtual void OnTravelToSceneStarted(const std::string& /*currentScene*/, const std::string& /*newScene*/) {}
    virtual void OnTravelToSceneTransition(const std::string& /*currentScene*/, const std::string& /*newScene*/) {}
    /// Call the base's: it registers the server commands.
    virtual void OnTravelToSceneCompleted(const std::string& prevScene, const std::string& newScene);
    /// The place for SubscribeToServerEvent.
    virtual void RegisterServerCommands() {}
    /// The application ends, or the object is destroyed. Call the base's: it ends all listening.
    virtual void OnShutdown();
    /// False for those that need neither services nor a node.
    virtual bool RequiresIOC() const { return true; }

    /// A new root object that bears the name of this class and the given one.
    engine::SceneObject& CreateChildSceneObject(const std::string& name) const;

    static PersistentSingletonBase* FindOrBuild(const engine::Type& type, ClassState& state, const Rules& rules);
    virtual ClassState& Class() const = 0;
    virtual Rules ClassRules() const = 0;

private:
    void Created() final;
    void FirstFrame() final;
    void LateFrame() final;
    void PauseChanged(bool paused) final;
    void FocusChanged(bool focused) final;
    void Quitting() final;
    void Destroyed() final;

    bool IsInstance() const { return Class().instance == this; }
    void SetUp();
    void ShutDownOnce();

    bool isSetUp_ = false;
};

/// Base of the long-lived managers: one for each class, on an object that outlives scenes, found from anywhere.
///   class ToastManager : public PersistentSingleton<ToastManager> {
///   protected:
///       void OnStart() override { AddEventListener<&ToastManager::OnLogin>(this); }
///   private:
///       void OnLogin(const AppLoginEvent&);
///   };
///   if (ToastManager* toasts = ToastManager::Instance()) toasts->Show("…");
/// After it shut down there is none for the rest of the run.
template <class T, std::derived_from<PersistentSingletonFlag> Flag = ShowInHierarchy>
class PersistentSingleton : public PersistentSingletonBase {
public:
    /// Made on first use, as far as the flag allows. None while the game isn't playing, and after the shutdown.
    static T* Instance() {
        return engine::Application::IsPlaying() ? static_cast<T*>(FindOrBuild(engine::TypeOf<T>(), State(), flagRules))
                                                : nullptr;
    }
    static T* GetInstance() { return Instance(); }
    static T* ThereCanBeOnlyOne() { return Instance(); }

    static bool IsDead() { return !engine::Application::Exists() || State().isDead; }
    /// The instance is past its first frame.
    static bool IsReady() { return State().isReady; }
    /// Raised when a component becomes the instance, and before it starts.
    static auto& OnPostAwake() { return State().onPostAwake; }
    static auto& OnPostStart() { return State().onPostStart; }

private:
    struct OwnState : ClassState {};
    static ClassState& State() { return engine::Application::Current().Get<OwnState>(); }
    static constexpr Rules flagRules{
        std::is_base_of_v<ICanNotSpawn, Flag>,
        std::is_base_of_v<IHideInHierarchy, Flag> && !std::is_base_of_v<ICanNotSpawn, Flag>,
        std::is_base_of_v<IReuseSceneObject, Flag>};

    ClassState& Class() const final { return State(); }
    Rules ClassRules() const final { return flagRules; }
};

}  // namespace KestrowLib
