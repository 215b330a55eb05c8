/*
 * Turns the engine's component callbacks into the hooks that actors override. Each callback goes
 * through Run, which drops it when the actor isn't alive and decides whether an exception is
 * logged or travels on to the engine. Created makes the actor alive, sets it up and wakes it;
 * Destroyed runs OnDie before it ends that state.
 */
#include "client/base/core/behaviour/actor.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/ioc/active_container.h"
#include "engine/app/application.h"
#include "engine/scene/scene.h"
#include "engine/tasks/scheduler.h"

template const engine::Type& engine::TypeOf<Kestrow::SDK::Behaviour::Actor>();

namespace Kestrow::SDK::Behaviour {

using Diagnostics::CoreLogger;
using KestrowLib::IOC::ActiveContainer;

namespace {

// Takes the action by value: the routine keeps its parameters across the delay, when a reference
// to the caller's object could already dangle.
engine::Routine CallAfter(std::function<void()> action, float seconds) {
    if (seconds > 0) co_await engine::Delay(seconds);
    action();
}

}  // namespace

void ActorLifeCycle::Describe(engine::ClassBuilder<ActorLifeCycle>& type) { type.Base<Component>(); }

engine::RoutineHandle ActorLifeCycle::Invoke(std::function<void()> action, float time) {
    return StartRoutine(CallAfter(std::move(action), time));
}

ActorLifeCycle::~ActorLifeCycle() = default;

Actor::Actor() = default;
Actor::~Actor() = default;

void ActorLifeCycle::OnAwake() { OnAwakeEvent.Invoke(*this); }
void ActorLifeCycle::OnStart() { OnStartEvent.Invoke(*this); }
void ActorLifeCycle::OnDie() { OnDieEvent.Invoke(*this); }

Diagnostics::Category& ActorLifeCycle::LogCategory() const { return CoreLogger::Actor(); }

void ActorLifeCycle::SetupActor() {
    if (isPersistent_) Object().MakePersistent();
    // Outside of play, or before there is a container, injection points stay unfilled and OnAwake
    // still follows.
    if (engine::Application::IsPlaying() && ActiveContainer::HasContainers())
        ActiveContainer::ResolveInjectionPoints(*this);
}

template <class... Flag>
void ActorLifeCycle::Run(void (ActorLifeCycle::*hook)(Flag...), const char* name, Flag... flag) {
    if (!isAlive_) return;
    // Called outside the try block, so that the exception reaches the engine.
    if (isUnSafe_) return (this->*hook)(flag...);
    try {
        (this->*hook)(flag...);
    } catch (...) {
        const auto log = LogCategory().Fatal(std::current_exception(), this);
        const std::string path = Object().Path();
        // Hooks without a flag also log the scene's name, hence three placeholders here and two
        // below.
        if constexpr (sizeof...(Flag) == 0)
            log("Unhandled exception in LifeCycle Method: {0}->{1}::{2}", Object().Scene()->Name(), path, name);
        else
            log("Unhandled exception in LifeCycle Method: {0}::{1}", path, name);
    }
}

void ActorLifeCycle::Created() {
    // Has to come first, since Run skips every hook of an actor that isn't alive. SetupActor may
    // take it back through SetAlive(false), and then OnAwake doesn't run. If it throws in an actor
    // that isn't unsafe, the exception is logged and OnAwake runs all the same.
    isAlive_ = true;
    Run(&ActorLifeCycle::SetupActor, "SetupActor");
    Run(&ActorLifeCycle::OnAwake, "OnAwake");
}

void ActorLifeCycle::Destroyed() {
    Run(&ActorLifeCycle::OnDie, "OnDie");
    isAlive_ = false;
}

void ActorLifeCycle::FirstFrame() { Run(&ActorLifeCycle::OnStart, "OnStart"); }
void ActorLifeCycle::PauseChanged(bool paused) { Run(&ActorLifeCycle::OnPauseChanged, "OnPauseChanged", paused); }
void ActorLifeCycle::FocusChanged(bool focused) { Run(&ActorLifeCycle::OnFocusChanged, "OnFocusChanged", focused); }
void ActorLifeCycle::Quitting() { Run(&ActorLifeCycle::OnApplicationExit, "OnApplicationExit"); }
void ActorLifeCycle::EnabledChanged(bool enabled) { Run(&ActorLifeCycle::OnActiveChanged, "OnActiveChanged", enabled); }
void ActorLifeCycle::VisibilityChanged(bool visible) {
    Run(&ActorLifeCycle::OnVisibilityChanged, "OnVisibilityChanged", visible);
}

}  // namespace Kestrow::SDK::Behaviour
