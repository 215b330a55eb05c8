/*
 * Plays incoming statuses one after the other. Add() queues them and starts ExecuteStateChanges()
 * unless it is running; Show() turns each into state changes of the machine. Build() has to come
 * first, since Show() uses machine_ unchecked.
 */
#include "client/turn/remote_turn_handler.h"

#include "client/turn/game_state_machine.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

using Models::GameActionType;
using Models::GameStateType;

void RemoteTurnHandler::Build(GameStateMachine& machine) { machine_ = &machine; }

void RemoteTurnHandler::Add(Status status) {
    statuses_.push_back(std::move(status));
    // The flag is set before the run starts, so a status added meanwhile only joins the queue.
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
        // A cancelled run leaves here without touching isExecuting_: Clear() has reset it, and a
        // new run may already have set it again.
        run.ThrowIfCancelled();
    }
    isExecuting_ = false;
}

engine::Task<> RemoteTurnHandler::Show(Status status, engine::CancellationToken run) {
    const GameStatesProvider& states = machine_->States();
    if (status->CurrentAction == GameActionType::MOVE) {
        co_await machine_->Change(*states.Moving, status);
    } else if (status->CurrentAction == GameActionType::ACCEPT_DICE) {
        co_await machine_->Change(*states.SpectatingRollDice, status);
    } else if (IsTurnStart(*status)) {
        // The end of the last turn is shown before the new one starts.
        if (status->PreviousState == GameStateType::END_TURN) co_await machine_->Change(*states.EndTurn, status);
        run.ThrowIfCancelled();
        machine_->StartTurn(status);
    }
    run.ThrowIfCancelled();
    // Comes after the action of the same status, so a winning move is seen before the finish.
    if (status->CurrentState == GameStateType::FINISH) machine_->Change(*states.Finish);
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
