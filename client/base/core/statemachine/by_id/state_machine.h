#pragma once

#include <map>
#include <memory>
#include <string>

#include "client/base/core/react/event.h"
#include "client/base/core/statemachine/by_id/base_state.h"

namespace KestrowLib::States {

/// Keeps its states under text ids and goes from one to another when the current one agrees:
///   machine.AddState("AppInitConnectionState", std::make_shared<AppInitConnectionState>(…));
///   machine.GoTo("AppInitConnectionState");
class StateMachine : public virtual engine::Tracked {
public:
    /// With the state's id. A state is left, then this is heard, then the next one is announced and entered.
    Kestrow::SDK::React::Event<const std::string&> OnStateExitEvent;
    Kestrow::SDK::React::Event<const std::string&> OnStateEnterEvent;

    void AddState(const std::string& id, std::shared_ptr<BaseState> state);
    bool HasState(const std::string& id) const { return states_.contains(id); }
    /// None when there is no such state.
    BaseState* GetState(const std::string& id) const;
    /// None until the first GoTo.
    BaseState* GetCurrentState() const { return currentState_; }

    /// False when that is the current state, or when the current state refuses. Whoever asks for another state while
    /// one is being left gets that one in place of the one under way.
    bool GoTo(const std::string& id);

private:
    void Leave(BaseState& state);

    std::map<std::string, std::shared_ptr<BaseState>> states_;
    BaseState* currentState_ = nullptr;
    BaseState* next_ = nullptr;  ///< while the current state is being left
};

}  // namespace KestrowLib::States
