#pragma once

#include <deque>

#include "client/match/turn/game_states_provider.h"
#include "client/match/turn/states/turn_state.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

class GameStateMachine;

/// Shows what the server tells of the turns that the local player doesn't play: one status at a time, each when the one
/// before has been seen to its end.
class RemoteTurnHandler : public virtual engine::Tracked {
public:
    void Build(GameStateMachine& machine);

    void Add(Status status);
    /// Drops what waits. The turn flow has to go on from the latest status.
    void Clear();
    bool IsExecuting() const { return isExecuting_; }

private:
    engine::Task<> ExecuteStateChanges(engine::CancellationToken run);
    GameStatesProvider::State FindState(const Models::GameStatus& status) const;
    engine::Task<> Show(Status status, engine::CancellationToken run);

    engine::Ref<GameStateMachine> machine_;
    std::deque<Status> statuses_;
    bool isExecuting_ = false;
    engine::CancellationSource run_;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
