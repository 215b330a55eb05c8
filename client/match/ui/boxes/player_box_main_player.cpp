#include "client/match/ui/boxes/player_box_main_player.h"

#include "client/match/turn/dice/re_roll_manager.h"

namespace TandrelRudivirod::Presentation {

void PlayerBoxMainPlayer::Describe(ClassBuilder<PlayerBoxMainPlayer>& type) {
    type.Base<PlayerBox>()
        .Inject(&PlayerBoxMainPlayer::config_)
        .Field("autoMove", &PlayerBoxMainPlayer::autoMove_)
        .Field("arrowIndicator", &PlayerBoxMainPlayer::arrowIndicator_)
        .Field("arrowIndicatorTween", &PlayerBoxMainPlayer::arrowIndicatorTween_)
        .Field("reRollObject", &PlayerBoxMainPlayer::reRollObject_);
}

void PlayerBoxMainPlayer::OnStart() {
    PlayerBox::OnStart();
    signals_->Subscribe<&PlayerBoxMainPlayer::OnConfig>(this);
    diceRollManager_->SetMainPlayer(true);
    if (autoMove_) autoMove_->SubscribeToLocalPlayerEvents();
    timer_->SubscribeToTimerEndEvent();
    timer_->SubscribeToRecoveredFromBackgroundSignal();
}

void PlayerBoxMainPlayer::DrawPlayerInfo() {
    OnPlayerBoxCreated();
    PlayerBox::DrawPlayerInfo();
}

void PlayerBoxMainPlayer::Enable() {
    if (!reRollObject_ || reRollObject_->IsActive() || !config_->IsReRollEnabled()) return;
    reRollObject_->SetActive(true);
    if (auto* offer = reRollObject_->Get<Dices::ReRollManager>()) diceRollManager_->SetReRoll(*offer);
    diceRollManager_->SetPlayerZone(PlayerZone());
}

void PlayerBoxMainPlayer::StartTurn() {
    if (autoMove_) autoMove_->StartTurn();
    PlayerBox::StartTurn();
}

void PlayerBoxMainPlayer::EndTurn() {
    if (autoMove_) autoMove_->EndTurn();
    PlayerBox::EndTurn();
    HideArrow();
}

void PlayerBoxMainPlayer::PrepareRollDices() {
    PlayerBox::PrepareRollDices();
    if (!arrowIndicator_ || (autoMove_ && autoMove_->IsAutoMoveActive())) return;
    arrowIndicator_->SetActive(true);
    if (arrowIndicatorTween_) arrowIndicatorTween_->ExecuteAsync();
}

void PlayerBoxMainPlayer::StartRollingDice() {
    PlayerBox::StartRollingDice();
    HideArrow();
}

void PlayerBoxMainPlayer::HideArrow() {
    if (arrowIndicatorTween_) arrowIndicatorTween_->Stop();
    if (arrowIndicator_) arrowIndicator_->SetActive(false);
}

}  // namespace TandrelRudivirod::Presentation
