#include "client/match/turn/auto_move_state_activation_handler.h"

#include "client/match/turn/game_state_machine.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {
namespace {

constexpr float SecondsToSayWhoPlays = 1;

}  // namespace

void AutoMoveStateActivationHandler::Describe(engine::ClassBuilder<AutoMoveStateActivationHandler>& type) {
    using Self = AutoMoveStateActivationHandler;
    type.Inject(&Self::signals_)
        .Inject(&Self::transport_)
        .Inject(&Self::autoMove_)
        .Inject(&Self::seats_)
        .Inject(&Self::pawns_)
        .Inject(&Self::manualAbsent_);
}

void AutoMoveStateActivationHandler::Build(GameStateMachine& machine) {
    machine_ = &machine;
    autoMove_->AutoMoveChange.AddListener<&AutoMoveStateActivationHandler::OnAutoMoveUpdated>(this);
    signals_->Subscribe<&AutoMoveStateActivationHandler::OnManualDeactivation>(this);
    OnAutoMoveUpdated(autoMove_->AutoMove());
}

void AutoMoveStateActivationHandler::OnAutoMoveUpdated(bool isActive) {
    if (!seats_->IsLocalTurn()) return;  // told of another seat
    transport_->SetIsInAutoMove(isActive);
    // While the turns before are still being shown, this one starts in auto-move; what is put back to where the server
    // has it goes on in auto-move.
    if (isActive && machine_->IsLocalTurn() && !isRunning_ && !machine_->IsCatchingUp()) TakeOver();
    if (!isActive && isRunning_) ReturnToPlayer();
}

/// A pawn that the player has sent off stops where it is. The server goes on from where it has it.
void AutoMoveStateActivationHandler::TakeOver() {
    ChangeToAutoMoveState();
    pawns_->RepositionAllPawns();
}

void AutoMoveStateActivationHandler::ChangeToAutoMoveState() {
    if (std::exchange(isRunning_, true)) return;
    signals_->Publish(MatchSignals::AutoMoveStateStartedSignal());
    machine_->Change(*machine_->States().AutoMove);
    transport_->IsInAutoMove() ? ReturnUnlessPlayed() : ReturnToPlayer();
}

/// The server says at the start of each turn that it plays it. Else it waits for the player: it has heard them, though
/// no answer said so in time.
engine::Task<> AutoMoveStateActivationHandler::ReturnUnlessPlayed() {
    co_await engine::Delay(SecondsToSayWhoPlays);
    if (!isRunning_ || autoMove_->AutoMove() || !seats_->IsLocalTurn()) co_return;
    transport_->SetIsInAutoMove(false);
    ReturnToPlayer();
}

engine::Task<> AutoMoveStateActivationHandler::TakeSeatBack() {
    const bool isAccepted = co_await IsAccepted(manualAbsent_->SendAsync(false));
    // Refused: the server plays on.
    if (isAccepted || isRunning_) transport_->SetIsInAutoMove(!isAccepted);
    if (isAccepted && isRunning_) ReturnToPlayer();
    if (isAccepted || !isRunning_) co_return;
    MatchSignals::ChangeAutoMoveStateSignal stillOn;
    stillOn.Activate = true;
    signals_->Publish(stillOn);
}

engine::Task<> AutoMoveStateActivationHandler::ReturnToPlayer() {
    co_await engine::Until([this] { return !machine_->IsCatchingUp(); });
    // The turn may have ended meanwhile, or the player be absent again.
    if (!isRunning_ || transport_->IsInAutoMove()) co_return;
    isRunning_ = false;
    signals_->Publish(MatchSignals::ChangeAutoMoveStateSignal());  // nothing is left to take back
    machine_->UpdateStateMachine();
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
