/*
 * Ends a turn from two sides. Play asks the server to end the local turn and repeats the request
 * until it is accepted; Show handles the status that tells of the end, announces it and lets the
 * pawns be repositioned. Both may show the penalty, so flags that are reset when a turn starts
 * keep it and the announcement to once a turn.
 */
#include "client/match/turn/states/end_turn_state.h"

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {
namespace {

constexpr float RetrySeconds = 0.5f;

}  // namespace

void EndTurnState::Describe(engine::ClassBuilder<EndTurnState>& type) {
    type.Base<TurnState>().Inject(&EndTurnState::endTurn_).Inject(&EndTurnState::messages_);
}

/// Nothing else is left to do: a request that fails is sent again.
engine::Task<> EndTurnState::Play(engine::CancellationToken run) {
    RudivirodLogger::Rudivirod().Warning()("ENTER LOCAL END TURN---------->");
    isOwn_ = true;
    const Status status = status_->Status();
    ShowPenalty(*status);
    // With a reason given, the turn ends without the player's doing, so the roll stays in view
    // before the request goes out.
    if (status->EndTurnReason != Models::EndTurnReason::NONE) co_await engine::Delay(SecondsToSeeRoll, run);
    for (bool isAccepted = false; !isAccepted;) {
        isAccepted = co_await IsAccepted(endTurn_->SendAsync());
        // Waits half a second between attempts; cancelling the run during this delay ends the
        // loop.
        if (!isAccepted) co_await engine::Delay(RetrySeconds, run);
    }
}

engine::Task<> EndTurnState::Show(Status status, engine::CancellationToken) {
    if (!isOwn_) RudivirodLogger::Rudivirod().Warning()("ENTER REMOTE END TURN---------->");
    ShowPenalty(*status);
    // The first status of the turn publishes the signal; later ones find the flag set.
    if (!std::exchange(isOver_, true)) signals_->Publish(MatchSignals::EndedTurnSignal());
    // When more has arrived meanwhile, the server's squares are those of a later turn.
    if (status == status_->Status()) pawns_->RepositionAllPawns();
    return engine::Task<>::Done();
}

void EndTurnState::ShowPenalty(const Models::GameStatus& status) {
    // The reason is tested first, so a status with another reason doesn't use up the flag and a
    // later MAX_DICES_RULE still shows the penalty.
    if (status.EndTurnReason != Models::EndTurnReason::MAX_DICES_RULE || std::exchange(isPenaltyShown_, true)) return;
    RudivirodLogger::Rudivirod().Warning()("Rolled Max doubles");
    const auto& last = status.LastMovement;
    if (!last) RudivirodLogger::Rudivirod().Warning()("Trying to access to a null reference");
    if (last && last->KilledPawn) SendPenalisedPawnHome(*last);
}

void EndTurnState::SendPenalisedPawnHome(const Models::LastMovement& last) const {
    const Models::PawnId pawn = last.KilledPawn->Pawn;
    const Models::Movement* wayHome = last.GetLastMovementByPawn();
    // The bridge is announced as opened before the pawn is sent home; Entered keeps its default of
    // false.
    if (wayHome && wayHome->HasSideEffect(Models::MovementSideEffect::REMOVE_BRIDGE)) {
        MatchSignals::BridgeSignal bridge;
        bridge.MovedPawn = pawn;
        bridge.PawnsInBridge = wayHome->FromSquare.Pawns;
        bridge.BridgeSquare = wayHome->FromSquare.SquareId;
        signals_->Publish(bridge);
    }
    MatchSignals::DiePawnSignal die;
    die.Pawn = pawn;
    die.To = last.KilledPawn->To;
    signals_->Publish(die);
    // Partners may have moved a pawn of each other's last.
    messages_->Trigger(Systems::BoardMessages::IBoardMessagesService::MessageType::MaxDoubles, zoneOnTurn_);
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
