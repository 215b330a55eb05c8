#include "client/match/turn/states/start_turn_state.h"

#include "client/base/core/diagnostics/rudivirod_logger.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

void StartTurnState::Describe(engine::ClassBuilder<StartTurnState>& type) {
    type.Base<TurnState>().Inject(&StartTurnState::seats_);
}

engine::Task<> StartTurnState::Show(Status status, engine::CancellationToken) {
    RudivirodLogger::Rudivirod().Warning()("ENTER START TURN for player {0}---------->", status->PlayerTurnZone);
    MatchSignals::StartedTurnSignal started;
    started.PlayerTurnZone = status->PlayerTurnZone;
    started.IsLocalTurn = seats_->IsLocalTurn(status->PlayerTurnZone);
    signals_->Publish(started);
    return engine::Task<>::Done();
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
