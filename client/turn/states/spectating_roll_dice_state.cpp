/*
 * Publishes the dice of a status as a signal and is done at once, without waiting for any
 * animation. A status without a roll, or with an empty one, publishes nothing.
 */
#include "client/turn/states/spectating_roll_dice_state.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

engine::Task<> SpectatingRollDiceState::Show(Status status, engine::CancellationToken) {
    const Models::DiceRoll* roll = status->GetCurrentDiceRoll();
    if (roll && !roll->Dice.empty()) {
        MatchSignals::RolledDiceResultReceivedSignal rolled;
        rolled.DiceRoll = {status, roll};
        rolled.AutoRoll = seats_->IsLocalTurn(status->PlayerTurnZone);
        signals_->Publish(rolled);
    }
    return engine::Task<>::Done();
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
