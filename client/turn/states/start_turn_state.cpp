/*
 * Logs the start of a turn and publishes it, with the word whether the zone on turn is a local
 * one. The task is done at once, so nothing waits here.
 */
#include "client/turn/states/start_turn_state.h"

#include "client/core/diagnostics/rudivirod_logger.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

engine::Task<> StartTurnState::Show(Status status, engine::CancellationToken) {
    RudivirodLogger::Rudivirod().Info()("[StateMachine] The turn of player {0} starts", status->PlayerTurnZone);
    MatchSignals::StartedTurnSignal started;
    started.IsLocalTurn = seats_->IsLocalTurn(status->PlayerTurnZone);
    signals_->Publish(started);
    return engine::Task<>::Done();
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
