#pragma once

#include "client/match/model/providers/available_movements_provider.h"
#include "client/match/model/requests/i_game_room_requests.h"
#include "client/match/turn/dice/dice_index_provider.h"
#include "client/match/turn/selected_pawn_provider.h"
#include "client/match/turn/states/turn_state.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

/// What choosing a pawn and choosing its movement have in common.
class ChoosingState : public TurnState {
public:
    static void Describe(engine::ClassBuilder<ChoosingState>& type);

protected:
    /// The movements to choose from; may be none.
    std::shared_ptr<Models::DiceRollToMovement> GetMovements() const;
    /// Accepts the roll in use, unless that has been done, and goes on when the status shows it: pawns can move or the
    /// turn is over. Goes no further when the server refuses or lets the player roll again.
    engine::Task<> AcceptRoll(engine::CancellationToken run);

    Bridge<Providers::IDiceIndexProvider> dice_;
    Bridge<Providers::ISelectedPawnProvider> choice_;

private:
    Bridge<Providers::IAvailableMovementsProvider> available_;
    Bridge<Requests::IAcceptDiceRequest> acceptDice_;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
