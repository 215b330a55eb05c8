#include "client/match/turn/states/spectating_roll_dice_state.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

void SpectatingRollDiceState::Describe(engine::ClassBuilder<SpectatingRollDiceState>& type) {
    type.Base<TurnState>().Inject(&SpectatingRollDiceState::seats_);
}

engine::Task<> SpectatingRollDiceState::Show(Status status, engine::CancellationToken) {
    ShowRoll(status, status->GetCurrentDiceRoll(), seats_->IsLocalTurn(status->PlayerTurnZone));
    return engine::Task<>::Done();
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
