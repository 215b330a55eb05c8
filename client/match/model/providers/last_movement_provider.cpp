/*
 * Keeps the last movement, brings the board up to date with it and lets callers wait for a kill.
 * The waits and ResetKillData work on the same record: once the killed pawn is cleared there, both
 * waits hold until another record names one.
 */
#include "client/match/model/providers/last_movement_provider.h"

#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Domain::Providers {

void LastMovementProvider::Describe(engine::ClassBuilder<LastMovementProvider>& type) {
    type.Base<MatchProvider>().Inject(&LastMovementProvider::board_);
}

bool LastMovementProvider::HasKill() const {
    return lastMovement_ && lastMovement_->KilledPawn && lastMovement_->KilledPawn->Pawn.IsSet();
}

engine::Task<Models::PawnId> LastMovementProvider::GetKilledPawn() {
    co_await engine::Until([this] { return HasKill(); }, waits_.Token());
    co_return lastMovement_->KilledPawn->Pawn;
}

engine::Task<Models::PawnId> LastMovementProvider::GetKillerPawn() {
    co_await engine::Until([this] { return HasKill(); }, waits_.Token());
    // Read after the wait, so it belongs to the record that is current then, not to the one at the
    // time of the call.
    co_return lastMovement_->Pawn.PawnId;
}

Models::SquareId LastMovementProvider::GetKilledPawnSquare() const {
    return lastMovement_ && lastMovement_->KilledPawn ? lastMovement_->KilledPawn->To : Models::SquareId();
}

void LastMovementProvider::ResetKillData() {
    // Only the pawn is cleared. The record of the kill stays, so GetKilledPawnSquare still
    // answers.
    if (HasKill()) lastMovement_->KilledPawn->Pawn = {};
}

void LastMovementProvider::OnLastMovementReceived(std::shared_ptr<Models::LastMovement> lastMovement) {
    lastMovement_ = std::move(lastMovement);
    // Before Publish, so that listeners find the pawns' squares already changed on the board.
    for (const Models::Movement& movement : lastMovement_->Movements) board_->UpdateSquares(movement);
    signal_.LastMovement = lastMovement_;
    Publish();
}

}  // namespace TandrelRudivirod::Domain::Providers
