/*
 * Plays queued statuses one at a time through the state machine. Add starts the loop when none
 * runs; the loop takes the front status, waits until Show has played it, and ends when the queue
 * is empty. Show chooses between starting a turn and changing to the state that FindState picks.
 * Clear empties the queue and renews the token source, so the next Add starts a loop of its own.
 */
#include "client/match/turn/remote_turn_handler.h"

#include "client/match/turn/game_state_machine.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

using Models::GameActionType;
using Models::GameStateType;

void RemoteTurnHandler::Build(GameStateMachine& machine) { machine_ = &machine; }

void RemoteTurnHandler::Add(Status status) {
    statuses_.push_back(std::move(status));
    // The flag is set before the loop starts, so a status added while another is being shown only
    // joins the queue.
    if (!std::exchange(isExecuting_, true)) ExecuteStateChanges(run_.Token());
}

void RemoteTurnHandler::Clear() {
    statuses_.clear();
    isExecuting_ = false;
    run_ = engine::CancellationSource();
}

engine::Task<> RemoteTurnHandler::ExecuteStateChanges(engine::CancellationToken run) {
    while (!statuses_.empty()) {
        const Status status = std::move(statuses_.front());
        statuses_.pop_front();
        co_await Show(status, run);
        // A cancelled run must stop here, before it takes a status or resets the flag that a newer
        // loop may rely on.
        run.ThrowIfCancelled();
    }
    isExecuting_ = false;
}

/// What a status tells of a turn that has begun. None: nothing that is seen.
GameStatesProvider::State RemoteTurnHandler::FindState(const Models::GameStatus& status) const {
    const GameStatesProvider& states = machine_->States();
    const bool isRolling =
        status.CurrentState == GameStateType::PREPARING_MOVE || status.PreviousState == GameStateType::PREPARING_MOVE;
    // Tested first, so a move whose status already says END_TURN is still drawn as a move.
    if (status.CurrentAction == GameActionType::MOVE) return states.Moving;
    if (status.CurrentAction == GameActionType::ACCEPT_DICE && isRolling) return states.SpectatingRollDice;
    if (status.CurrentState == GameStateType::END_TURN) return states.EndTurn;
    if (status.CurrentState != GameStateType::PREPARING_MOVE) return nullptr;
    // Rolled again. Where the server plays for this seat, the dice are got ready anew.
    return machine_->IsLocalTurn() ? states.StartTurn : states.SpectatingRollDice;
}

engine::Task<> RemoteTurnHandler::Show(Status status, engine::CancellationToken run) {
    const GameStatesProvider& states = machine_->States();
    if (IsTurnStart(*status) && status->CurrentAction != GameActionType::ACCEPT_DICE) {
        if (status->PreviousState == GameStateType::END_TURN) co_await machine_->Change(*states.EndTurn, status);
        run.ThrowIfCancelled();
        machine_->StartTurn(status);
    } else if (const auto state = FindState(*status)) {
        co_await machine_->Change(*state, status);
    }
    run.ThrowIfCancelled();
    // Comes last, so that the final movement is seen before the match ends.
    if (status->CurrentState == GameStateType::FINISH) machine_->Change(*states.Finish);
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
