#include "client/match/turn/states/moving_state.h"

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/neighbours/i_campaigns.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

using Models::MovementSideEffect;

namespace {

constexpr float LongestMovementSeconds = 20;  ///< with a kill that the server has yet to tell

}  // namespace

void MovingState::Describe(engine::ClassBuilder<MovingState>& type) {
    type.Base<TurnState>().Inject(&MovingState::choice_).Inject(&MovingState::movements_);
}

engine::Task<> MovingState::Play(engine::CancellationToken run) {
    const auto movement = choice_->Movement;
    if (!movement || !choice_->Answer) {
        Signals::ChangeToOtherMovementSelectionSignal anew;
        anew.DiceRollToMovement = movements_->DiceRollToMovement();
        signals_->Publish(anew);
        co_return;
    }
    SignalWait<Domain::Signals::UserVars::CurrentMovementsChangeSignal> offer(signals_.Service());
    GoBackWhenRefused(*choice_->Answer, run);
    if (movement->HasSideEffect(MovementSideEffect::BRIDGE)) {
        KestrowLib::ICampaigns::Current().KnockGameEventDecisionPoint("MAKE_BARRIER");
    }
    Force force(signals_.Service());
    co_await Draw(movement, choice_->PawnId, {}, run, &force);
    // The server says what is left to do: with a new offer, or with another state.
    const std::function<bool()> isToldOn = [&] {
        return offer.IsHeard() || force.IsHeard() || !status_->IsInState(Models::GameStateType::MOVING);
    };
    co_await engine::Until(isToldOn, run);
    HandOver();
}

void MovingState::HandOver() {
    Signals::ChangeToOtherMovementSelectionSignal next;
    next.DiceRollToMovement = movements_->DiceRollToMovement();
    next.ToSelectingPawnState = true;
    const bool hasMore = next.DiceRollToMovement && !next.DiceRollToMovement->MovementsByPawns.empty();
    if (hasMore && status_->IsInState(Models::GameStateType::MOVING)) {
        signals_->Publish(next);
        return;
    }
    RudivirodLogger::Rudivirod().Warning()("[MovingState] No more LOCAL movements. Finishing turn");
    signals_->Publish(Signals::FinishTurnSignal());
    signals_->Publish(Signals::SyncServerSignal());
}

engine::Task<> MovingState::GoBackWhenRefused(engine::Task<bool> answer, engine::CancellationToken run) {
    const Status before = status_->Status();
    const bool isAccepted = co_await answer;
    if (run.IsCancelled() || HasServerMoved()) co_return;
    // What was accepted may be a movement that the player had given up, and the answer to that one came late.
    if (!isAccepted || status_->Status() != before) signals_->Publish(Signals::RequestRefusedSignal());
}

/// After a time-out the status tells whether it did so all the same. It may also have moved another pawn that it was
/// asked for before.
bool MovingState::HasServerMoved() const {
    const auto& last = status_->Status()->LastMovement;
    const Models::Movement* const movement = last ? last->GetLastMovementByPawn() : nullptr;
    return movement && last->Pawn.PawnId == choice_->PawnId && movement->ToSquare == choice_->Movement->ToSquare;
}

engine::Task<> MovingState::Show(Status status, engine::CancellationToken run) {
    const auto& last = status->LastMovement;
    if (!last || last->Movements.empty()) co_return;
    const std::shared_ptr<const Models::Movement> movement(last, &last->Movements.front());
    co_await Draw(movement, last->Pawn.PawnId, last->KilledPawn, run);
    signals_->Publish(Signals::FinishTurnSignal());
}

engine::Task<> MovingState::Draw(std::shared_ptr<const Models::Movement> movement, Models::PawnId pawn,
                                 std::optional<Models::KilledPawn> killed, engine::CancellationToken run,
                                 const Force* force) {
    MatchSignals::BridgeSignal bridge;
    bridge.MovedPawn = pawn;
    if (movement->HasSideEffect(MovementSideEffect::REMOVE_BRIDGE)) {
        bridge.PawnsInBridge = movement->FromSquare.Pawns;
        bridge.BridgeSquare = movement->FromSquare.SquareId;
        signals_->Publish(bridge);
    }

    SignalWait<MatchSignals::FinishedMovementSignal> arrival(signals_.Service());
    MatchSignals::EnteredMovementSignal entered;
    entered.SimulatedMovement = movement;
    entered.SelectedPawn = pawn;
    entered.KilledPawn = killed;
    signals_->Publish(entered);
    run.ThrowIfCancelled();
    arrival_ = engine::CancellationSource();
    GiveUpLater(arrival_.Token(), run);
    // A pawn that kills arrives twice when it comes from home: before the blow and after it.
    const std::function<bool()> isOver = [&] { return arrival.IsHeard() || force->IsHeard(); };
    for (bool hasArrived = false; !hasArrived;) {
        const auto finished = co_await arrival.Next(run);
        const bool isOwn = finished.Pawn.PawnId == pawn;
        hasArrived = isOwn && !finished.HasKill;
        if (!force || !isOwn || hasArrived) continue;
        co_await engine::Until(isOver, run);
        hasArrived = !arrival.IsHeard();
    }
    arrival_.Cancel();

    if (movement->HasSideEffect(MovementSideEffect::BRIDGE)) {
        bridge.PawnsInBridge = movement->ToSquare.Pawns;
        bridge.BridgeSquare = movement->ToSquare.SquareId;
        bridge.Entered = true;
        bridge.Killing = movement->HasKill();
        signals_->Publish(bridge);
    }
}

/// A pawn that isn't on this board never arrives, and nothing after it would be shown.
engine::Task<> MovingState::GiveUpLater(engine::CancellationToken arrival, engine::CancellationToken run) {
    co_await engine::Delay(LongestMovementSeconds, arrival);
    if (run.IsCancelled()) co_return;
    RudivirodLogger::Rudivirod().Error()("[MovingState] A pawn never arrived");
    signals_->Publish(Signals::RequestRefusedSignal());
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
