#pragma once

#include "client/match/model/requests/i_game_room_requests.h"
#include "client/match/turn/dice/dice_index_provider.h"
#include "client/match/turn/states/turn_state.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

/// The local player rolls: a tap shows the dice that the server has rolled beforehand. After a paid re-roll they show
/// the next roll without a tap.
class RollingDiceState : public TurnState {
public:
    static void Describe(engine::ClassBuilder<RollingDiceState>& type);

protected:
    engine::Task<> Play(engine::CancellationToken run) override;

private:
    /// None when the server has sent none.
    std::shared_ptr<const Models::DiceRoll> FindRoll() const;

    Bridge<Providers::IDiceIndexProvider> dice_;
    Bridge<Requests::IAcceptDiceRequest> acceptDice_;
    Bridge<Requests::IRolledDiceRequest> rolledDice_;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
