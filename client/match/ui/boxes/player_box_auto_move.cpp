#include "client/match/ui/boxes/player_box_auto_move.h"

#include "client/match/turn/states/turn_state.h"
#include "client/match/ui/boxes/player_box_main_player.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {

void PlayerBoxAutoMove::Describe(ClassBuilder<PlayerBoxAutoMove>& type) {
    type.Base<Actor>()
        .Inject(&PlayerBoxAutoMove::signals_)
        .Inject(&PlayerBoxAutoMove::manualAbsent_)
        .Inject(&PlayerBoxAutoMove::autoMove_)
        .Inject(&PlayerBoxAutoMove::seats_)
        .Inject(&PlayerBoxAutoMove::transport_)
        .Field("autoMoveButton", &PlayerBoxAutoMove::autoMoveButton_)
        .Field("arrowIndicator", &PlayerBoxAutoMove::arrowIndicator_)
        .Field("arrowIndicatorTween", &PlayerBoxAutoMove::arrowIndicatorTween_)
        .Field("playerBox", &PlayerBoxAutoMove::playerBox_);
}

void PlayerBoxAutoMove::OnDie() {
    if (autoMoveButton_) autoMoveButton_->OnClick.RemoveListener<&PlayerBoxAutoMove::OnAutoMoveButtonClicked>(this);
    Unsubscribe(changeState_);
    Unsubscribe(recovered_);
    Unsubscribe(finishedGame_);
    if (autoMove_.HasService())
        autoMove_->AutoMoveChange.RemoveListener<&PlayerBoxAutoMove::OnAutoMoveRoomVarChanged>(this);
    Actor::OnDie();
}

void PlayerBoxAutoMove::Unsubscribe(Token& token) {
    if (token.IsAssigned && signals_.HasService()) signals_->Unsubscribe(std::exchange(token, {}));
}

void PlayerBoxAutoMove::SubscribeToLocalPlayerEvents() {
    changeState_ = signals_->Subscribe<&PlayerBoxAutoMove::ChangeAutoMoveState>(this);
    recovered_ = signals_->Subscribe<&PlayerBoxAutoMove::ForceEnableWhenAutoMove>(this);
    finishedGame_ = signals_->Subscribe<&PlayerBoxAutoMove::OnFinishedGame>(this);
}

void PlayerBoxAutoMove::StartTurn() {
    isTurnActive_ = true;
    autoMove_->AutoMoveChange.AddListener<&PlayerBoxAutoMove::OnAutoMoveRoomVarChanged>(this);
    CheckToEnable(transport_->IsInAutoMove());  // the server may play this turn from its start
}

void PlayerBoxAutoMove::EndTurn() {
    CheckToDisable();
    hasManuallyDeactivated_ = isTurnActive_ = false;
    autoMove_->AutoMoveChange.RemoveListener<&PlayerBoxAutoMove::OnAutoMoveRoomVarChanged>(this);
}

void PlayerBoxAutoMove::CheckToDisable() {
    if (!hasManuallyDeactivated_ || !isAutoMoveActive_ || transport_->IsInAutoMove()) return;
    hasManuallyDeactivated_ = false;
    Disable();
}

void PlayerBoxAutoMove::Enable() {
    isAutoMoveActive_ = true;
    if (playerBox_) playerBox_->HideArrow();
    autoMoveButton_->Object().SetActive(true);
    autoMoveButton_->ToggleInteractable(true);
    autoMoveButton_->OnClick.Clear();
    autoMoveButton_->OnClick.AddListener<&PlayerBoxAutoMove::OnAutoMoveButtonClicked>(this);
    if (arrowIndicator_) arrowIndicator_->SetActive(true);
    if (arrowIndicatorTween_) arrowIndicatorTween_->ExecuteAsync();
}

void PlayerBoxAutoMove::Disable() {
    switchOff_.Cancel();
    isAutoMoveActive_ = false;
    if (arrowIndicatorTween_) {
        arrowIndicatorTween_->Stop();
        arrowIndicatorTween_->ResetTransform();
    }
    if (arrowIndicator_) arrowIndicator_->SetActive(false);
    autoMoveButton_->Object().SetActive(false);
    autoMoveButton_->ToggleInteractable(true);
    autoMoveButton_->OnClick.Clear();
}

engine::Task<> PlayerBoxAutoMove::DelayManualDisableActivation() {
    canManuallyDisable_ = false;
    co_await engine::Delay(WAIT_INTERACTION_TIME);
    canManuallyDisable_ = true;
}

void PlayerBoxAutoMove::ShowButton() {
    Enable();
    DelayManualDisableActivation();
}

void PlayerBoxAutoMove::CheckToEnable(bool isActive) {
    if (isActive && isTurnActive_ && !isAutoMoveActive_ && seats_->IsLocalTurn()) ShowButton();
}

void PlayerBoxAutoMove::ChangeAutoMoveState(const Domain::Signals::Game::ChangeAutoMoveStateSignal& signal) {
    if (signal.Activate)
        CheckToEnable(true);
    else
        Disable();
}

void PlayerBoxAutoMove::ForceEnableWhenAutoMove(const Domain::Signals::Game::RecoveredFromBackgroundSignal&) {
    if (transport_->IsInAutoMove()) ShowButton();
}

void PlayerBoxAutoMove::OnFinishedGame(const Domain::Signals::Game::FinishedGameSignal&) {
    EndTurn();
    Disable();
    Unsubscribe(changeState_);
    Unsubscribe(recovered_);
    Unsubscribe(finishedGame_);
}

void PlayerBoxAutoMove::OnAutoMoveButtonClicked() {
    if (!canManuallyDisable_) return;
    hasManuallyDeactivated_ = true;
    SwitchOff();
}

/// In the player's own turn the turn flow asks the server, at a moment at which the turn can be taken over.
engine::Task<> PlayerBoxAutoMove::SwitchOff() {
    switchOff_ = engine::CancellationSource();
    const engine::CancellationToken run = switchOff_.Token();
    canManuallyDisable_ = false;
    autoMoveButton_->ToggleInteractable(false);
    bool isAccepted = false;
    while (!isAccepted && !isTurnActive_) {
        isAccepted = co_await Domain::StateMachines::Game::IsAccepted(manualAbsent_->SendAsync(false));
        run.ThrowIfCancelled();
        if (!isAccepted) co_await engine::Delay(WAIT_INTERACTION_TIME, run);
    }
    transport_->SetIsInAutoMove(false);
    Disable();
    // Refused at once, this brings the button back.
    if (!isAccepted) signals_->Publish(Domain::Signals::Game::ManualAutoMoveDeactivationSignal());
}

}  // namespace TandrelRudivirod::Presentation
