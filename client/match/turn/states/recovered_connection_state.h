#pragma once

#include "client/match/model/requests/i_game_room_requests.h"
#include "client/match/turn/states/turn_state.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

class GameStateMachine;

/// Puts everything back to where the server has it: after a lost connection or a pause, when a running match is joined,
/// and when the server refused what was shown ahead of it.
class RecoveredConnectionState : public TurnState {
public:
    static void Describe(engine::ClassBuilder<RecoveredConnectionState>& type);

    void Build(GameStateMachine& machine);

protected:
    engine::Task<> Play(engine::CancellationToken run) override;

private:
    /// The dice that have been rolled in this turn, as they lie now.
    void ShowDice(const Status& status) const;

    engine::Ref<GameStateMachine> machine_;
    Bridge<Requests::IDestroyRookieRequest> destroyRookie_;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
