/*
 * What the choosing states share: finding the movements on offer and getting the roll in use
 * accepted. AcceptRoll sends the dice index, then waits for the status to leave PREPARING_MOVE,
 * since the answer alone doesn't show that the turn has gone on.
 */
#include "client/match/turn/states/choosing_state.h"

#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

using Models::GameStateType;

void ChoosingState::Describe(engine::ClassBuilder<ChoosingState>& type) {
    type.Base<TurnState>()
        .Inject(&ChoosingState::dice_)
        .Inject(&ChoosingState::choice_)
        .Inject(&ChoosingState::available_)
        .Inject(&ChoosingState::acceptDice_);
}

std::shared_ptr<Models::DiceRollToMovement> ChoosingState::GetMovements() const {
    // What is left after a movement goes before the whole roll.
    return choice_->DiceRollToMovement ? choice_->DiceRollToMovement
                                       : available_->GetMovementsFromDiceIndex(dice_->DiceIndex);
}

engine::Task<> ChoosingState::AcceptRoll(engine::CancellationToken run) {
    const bool isAccepted = co_await IsAccepted(acceptDice_->SendAsync(dice_->DiceIndex));
    run.ThrowIfCancelled();
    // A refusal counts only while the status still stands at PREPARING_MOVE; otherwise the server
    // has already gone on.
    if (!isAccepted && status_->IsInState(GameStateType::PREPARING_MOVE)) {
        signals_->Publish(Signals::RequestRefusedSignal());
    }
    // The answer may come before the status. A roll that leads to another one ends this run.
    co_await engine::Until([this] { return !status_->IsInState(GameStateType::PREPARING_MOVE); }, run);
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
