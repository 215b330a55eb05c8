#pragma once

#include <concepts>
#include <functional>
#include <string>
#include <type_traits>

#include "client/base/core/react/event.h"
#include "engine/scene/component.h"

namespace Kestrow::SDK::Diagnostics {
class Category;
}

namespace Kestrow::SDK::Behaviour {

/// How an actor is treated is chosen by a flag class: only the markers that it derives from count.
struct ActorFlag {
    struct IActorUnSafe {};      ///< exceptions of its hooks reach the engine
    struct IActorPersistent {};  ///< its object lives on when scenes are loaded
};
struct DefaultActor : ActorFlag {};
struct UnSafeActor : ActorFlag, ActorFlag::IActorUnSafe {};
struct PersistentActor : ActorFlag, ActorFlag::IActorPersistent {};

/// What actors of all flags share; see Actor.
class ActorLifeCycle : public engine::Component {
public:
    ~ActorLifeCycle() override;
    static void Describe(engine::ClassBuilder<ActorLifeCycle>& type);

    /// Enabled, on an object that is active in its hierarchy.
    bool IsActive() const { return IsEnabled() && Object().IsActiveInHierarchy(); }
    /// From its creation until after OnDie. Only then its hooks run.
    bool IsAlive() const { return isAlive_; }

    /// Calls the action after so many seconds of game time, at once when they are not above 0. Dropped with this actor.
    virtual engine::RoutineHandle Invoke(std::function<void()> action, float time);

    // Raised by the hooks below: call the base's when you override one.
    React::Event<ActorLifeCycle&> OnAwakeEvent, OnStartEvent, OnDieEvent;

protected:
    ActorLifeCycle(bool isUnSafe, bool isPersistent) : isUnSafe_(isUnSafe), isPersistent_(isPersistent) {}

    /// Its services are there, and all fields of the scene file.
    virtual void OnAwake();
    /// Before its first frame.
    virtual void OnStart();
    virtual void OnDie();
    /// Before OnAwake: makes it persistent and fills its injection points.
    virtual void SetupActor();
    virtual void OnPauseChanged(bool) {}
    virtual void OnFocusChanged(bool) {}
    virtual void OnApplicationExit() {}
    virtual void OnActiveChanged(bool) {}
    /// A camera began or ceased to see the renderer of its object.
    virtual void OnVisibilityChanged(bool) {}

    /// Where exceptions of its hooks are told.
    virtual Diagnostics::Category& LogCategory() const;
    /// An actor that isn't alive stays in its scene, and no hook of it runs.
    void SetAlive(bool isAlive) { isAlive_ = isAlive; }

private:
    void Created() final;
    void FirstFrame() final;
    void Destroyed() final;
    void PauseChanged(bool paused) final;
    void FocusChanged(bool focused) final;
    void Quitting() final;
    void EnabledChanged(bool enabled) final;
    void VisibilityChanged(bool visible) final;

    template <class... Flag>
    void Run(void (ActorLifeCycle::*hook)(Flag...), const char* name, Flag... flag);

    bool isUnSafe_;
    bool isPersistent_;
    bool isAlive_ = false;
};

template <std::derived_from<ActorFlag> TActorFlag>
class ActorBase : public ActorLifeCycle {
public:
    ActorBase()
        : ActorLifeCycle(std::is_base_of_v<ActorFlag::IActorUnSafe, TActorFlag>,
                         std::is_base_of_v<ActorFlag::IActorPersistent, TActorFlag>) {}
};

/// Base of the scene components of the game: override the hooks you need, declare the services you use.
///   class PetOnBoard : public Actor {
///   public:
///       static void Describe(engine::ClassBuilder<PetOnBoard>& type) {
///           type.Base<Actor>().Inject(&PetOnBoard::signals_);
///       }
///   protected:
///       void OnStart() override { signals_->Publish(PetArrived()); }
///   private:
///       ServiceBridge<ISignalBus> signals_;
///   };
/// An exception that leaves a hook is logged with the object's path and ends that hook alone. For something to do in
/// every frame override Frame, LateFrame or FixedStep.
class Actor : public ActorBase<DefaultActor> {
public:
    Actor();
    ~Actor() override;
};

}  // namespace Kestrow::SDK::Behaviour

extern template const engine::Type& engine::TypeOf<Kestrow::SDK::Behaviour::Actor>();
