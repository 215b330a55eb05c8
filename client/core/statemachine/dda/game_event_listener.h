#pragma once

#include "client/core/statemachine/dda/game_event.h"
#include "engine/scene/component.h"
#include "engine/scene/event_call.h"

namespace Kestrow::SDK::DDA {

/// Hands a game event on to EditorEvent while it is enabled. Scene files say what is called then: engine::EventCall.
template <class TGameEvent, class... Args>
class BaseGameEventListener : public engine::Component, public IGameEventListener<Args...> {
public:
    template <class Kind>
    static void Describe(engine::ClassBuilder<Kind>& type) {
        type.template Base<Component>()
            .Field("gameEvent", &BaseGameEventListener::gameEvent_)
            .Field("editorEvent", &BaseGameEventListener::calls_);
    }

    React::Event<Args...> EditorEvent;

    void OnInvoked(Args... args) override {
        if (!gameEvent_ || !gameEvent_->IsSafeInvoke()) return EditorEvent.Invoke(args...);
        try {
            EditorEvent.Invoke(args...);
        } catch (...) {
            Diagnostics::CoreLogger::DDA().Fatal(std::current_exception(),
                                                 this)("Failed to invoke EditorEvent. Check exception for more info.");
        }
    }

protected:
    void Created() override {
        using Listener = typename React::Event<Args...>::EventDelegate;
        for (std::size_t i = calls_.size(); i-- > 0;) EditorEvent.AddListener(Listener::Free(calls_[i]));
    }
    void EnabledChanged(bool isEnabled) override {
        if (!gameEvent_) return;
        if (isEnabled)
            gameEvent_->AddListener(this);
        else
            gameEvent_->RemoveListener(this);
    }

private:
    std::shared_ptr<TGameEvent> gameEvent_;
    std::vector<engine::EventCall> calls_;
};

}  // namespace Kestrow::SDK::DDA
