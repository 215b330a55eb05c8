/*
 * Links a game event asset to calls that a scene file lists. Created fills EditorEvent from those
 * calls, and EnabledChanged ties the registration with the asset to the time that the component is
 * enabled. A raise comes in through OnInvoked and goes by way of Raise to EditorEvent.
 */
#pragma once

#include "client/base/core/statemachine/dda/game_event.h"
#include "engine/scene/component.h"

namespace Kestrow::SDK::DDA {

/// Hands a game event on to EditorEvent while it is enabled. Scene files list what it calls under "editorEvent".
template <class TGameEvent, class... Args>
class BaseGameEventListener : public engine::Component, public IGameEventListener<Args...>, public Traceable {
public:
    template <class Kind>
    static void Describe(engine::ClassBuilder<Kind>& type) {
        type.template Base<Component>()
            .Field("gameEvent", &BaseGameEventListener::gameEvent_)
            .Field("editorEvent", &BaseGameEventListener::calls_);
    }

    React::Event<Args...> EditorEvent;

    void OnInvoked(Args... args) override {
        // An exception that Raise lets out skips the trace; one that it logs doesn't.
        Raise(args...);
        AddStackTrace();
    }

protected:
    void Created() override { AddCalls(EditorEvent, calls_); }
    void EnabledChanged(bool isEnabled) override {
        // Without an asset there is nothing to register with, so only a direct call of OnInvoked
        // raises EditorEvent.
        if (!gameEvent_) return;
        if (isEnabled)
            gameEvent_->AddListener(this);
        else
            gameEvent_->RemoveListener(this);
    }

private:
    void Raise(Args... args) {
        // The event's own setting decides here too: unless it is safe, what a call throws goes on
        // to whoever raised the event.
        if (!gameEvent_ || !gameEvent_->IsSafeInvoke()) return EditorEvent.Invoke(args...);
        try {
            EditorEvent.Invoke(args...);
        } catch (...) {
            Diagnostics::CoreLogger::DDA().Fatal(std::current_exception(),
                                                 this)("Failed to invoke EditorEvent. Check exception for more info.");
        }
    }

    std::shared_ptr<TGameEvent> gameEvent_;
    std::vector<engine::EventCall> calls_;
};

}  // namespace Kestrow::SDK::DDA
