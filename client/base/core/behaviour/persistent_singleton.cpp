/*
 * Keeps one instance for each class in its ClassState and leads it through its life. FindOrBuild
 * returns the known instance, adopts one from the scenes or makes one. Created claims the free
 * place or removes the newcomer, then subscribes to travel, resolves services and wakes it.
 * Quitting or destruction shuts the class down, after which FindOrBuild returns null.
 */
#include "client/base/core/behaviour/persistent_singleton.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/legacy_widgets.h"
#include "client/base/core/neighbours/scene_travel.h"
#include "client/base/util/engine/object_utils.h"

namespace KestrowLib {
namespace {

/// The object that all singletons with ReuseSceneObject share.
struct PersistentSingletonStatics {
    engine::Ref<engine::SceneObject> Container;
};

engine::SceneObject& SharedContainer() {
    auto& container = engine::Application::Current().Get<PersistentSingletonStatics>().Container;
    // Made on first need, and again if the reference has become empty.
    if (!container) container = &engine::SceneObject::Create("KestrowLib.PersistentSingletonStatics.Container");
    return *container;
}

}  // namespace

PersistentSingletonBase* PersistentSingletonBase::FindOrBuild(const engine::Type& type, ClassState& state,
                                                              const Rules& rules) {
    if (state.isDead) return nullptr;
    if (state.instance) return state.instance.Get();
    for (auto* present : engine::Application::Current().Scenes().FindAll<PersistentSingletonBase>()) {
        // The search yields singletons of all classes. Each concrete class has one state, so
        // comparing addresses tells whether this one belongs to the class asked for.
        if (&present->Class() != &state) continue;
        // A Created that runs after this finds itself to be the instance already and goes straight
        // on to its subscriptions.
        state.instance = present;
        KWLog::D(CommonLogCategories::PersistentSingleton)("Found {0}", present->Object().Name());
        present->SetUp();
        return present;
    }
    // Checked only after the search, so that an instance brought by a scene is still found.
    if (rules.noSpawn) return nullptr;
    engine::SceneObject& object =
        rules.reuseSceneObject ? SharedContainer() : engine::SceneObject::Create(type.FullName());
    object.Add(type);  // makes itself the instance
    KWLog::D(CommonLogCategories::PersistentSingleton)("Building new {0}", type.FullName());
    return state.instance.Get();
}

void PersistentSingletonBase::SetUp() {
    if (ClassRules().hide) Object().SetHidden(true);
    if (engine::Application::IsPlaying()) Object().MakePersistent();
    isSetUp_ = true;
}

void PersistentSingletonBase::Created() {
    ClassState& own = Class();
    if (!own.instance) {
        own.instance = this;
        SetUp();
        own.onPostAwake.Invoke();
    } else if (!IsInstance()) {
        SetEnabled(false);
        // A second one on the instance's own object may remove only itself, as destroying the
        // object would take the instance along. Elsewhere its whole object goes. It leaves before
        // subscribing and with isSetUp_ still false, so its destruction doesn't shut the class
        // down.
        const bool isBesideInstance = &Object() == &own.instance->Object();
        isBesideInstance ? Utils::Destroy(this) : Utils::Destroy(&Object());
        return;
    }
    SceneTravel::OnTravelStart.AddListener<&PersistentSingletonBase::OnTravelToSceneStarted>(this);
    SceneTravel::OnTravelTransition.AddListener<&PersistentSingletonBase::OnTravelToSceneTransition>(this);
    SceneTravel::OnTravelComplete.AddListener<&PersistentSingletonBase::OnTravelToSceneCompleted>(this);
    // Before OnAwake, where overrides may already use their services.
    if (RequiresIOC() && engine::Application::IsPlaying() && IOC::ActiveContainer::HasContainers())
        IOC::ActiveContainer::ResolveInjectionPoints(*this);
    OnAwake();
}

// Gives the object a nodeClass component unless it has one, so singletons that share an object
// also share the node.
void PersistentSingletonBase::OnAwake() {
    if (!RequiresIOC() || !nodeClass) return;
    for (const auto& component : Object().Components())
        if (component->GetType().IsAssignableTo(*nodeClass)) return;
    Object().Add(*nodeClass);
}

void PersistentSingletonBase::FirstFrame() {
    if (!IsInstance()) return;
    Class().onPostStart.Invoke();
    // Listeners of onPostStart still see IsReady as false, while OnStart already sees it as true.
    Class().isReady = true;
    OnStart();
}

void PersistentSingletonBase::LateFrame() {
    if (IsInstance()) OnLateUpdate();
}

void PersistentSingletonBase::PauseChanged(bool paused) {
    if (IsInstance()) OnPause(paused);
}

void PersistentSingletonBase::FocusChanged(bool focused) {
    if (IsInstance()) OnFocus(focused);
}

void PersistentSingletonBase::Quitting() {
    if (IsInstance()) OnAppQuit();
    ShutDownOnce();
}

void PersistentSingletonBase::Destroyed() { ShutDownOnce(); }

// Both quitting and destruction lead here. The first marks the class dead through the base's
// OnShutdown, so the second does nothing; an override that leaves out the base call would run
// twice.
void PersistentSingletonBase::ShutDownOnce() {
    // A second one that was sent away again never took part.
    if (isSetUp_ && !Class().isDead) OnShutdown();
}

void PersistentSingletonBase::OnTravelToSceneCompleted(const std::string&, const std::string&) {
    RegisterServerCommands();
}

void PersistentSingletonBase::OnShutdown() {
    Class().isDead = true;
    SceneTravel::OnTravelComplete.RemoveListener<&PersistentSingletonBase::OnTravelToSceneCompleted>(this);
    SceneTravel::OnTravelTransition.RemoveListener<&PersistentSingletonBase::OnTravelToSceneTransition>(this);
    SceneTravel::OnTravelStart.RemoveListener<&PersistentSingletonBase::OnTravelToSceneStarted>(this);
    ClearServerListeners();
    ClearEventListeners();
}

engine::SceneObject& PersistentSingletonBase::CreateChildSceneObject(const std::string& name) const {
    return engine::SceneObject::Create(GetType().FullName() + "." + name);
}

}  // namespace KestrowLib
