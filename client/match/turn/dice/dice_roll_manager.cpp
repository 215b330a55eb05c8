#include "client/match/turn/dice/dice_roll_manager.h"

#include "client/match/turn/dice/re_roll_manager.h"
#include "client/match/turn/signals/trigger_atom_signal.h"
#include "engine/app/application.h"

namespace TandrelRudivirod::Presentation::Dices {

using namespace Domain::Signals::Game;
using Application::Shouter::ZuruvevShouterKeys;

void DiceRollManager::Describe(engine::ClassBuilder<DiceRollManager>& type) {
    type.Base<Actor>()
        .Inject(&DiceRollManager::signals_)
        .Inject(&DiceRollManager::autoMove_)
        .Inject(&DiceRollManager::sounds_)
        .Inject(&DiceRollManager::config_)
        .Inject(&DiceRollManager::seats_)
        .Field("dices", &DiceRollManager::dices_)
        .Field("diceButtons", &DiceRollManager::diceButtons_)
        .Field("isMainPlayer", &DiceRollManager::isMainPlayer_);
}

void DiceRollManager::OnStart() {
    Actor::OnStart();
    for (const auto& button : diceButtons_)
        if (button) button->OnTap(engine::Delegate<void()>::Of<&DiceRollManager::ClickRollDicesAsLocalPlayer>(this));
}

void DiceRollManager::OnDie() {
    Unsubscribe();
    Actor::OnDie();
}

bool DiceRollManager::IsLocalPlayerPlaying() const {
    return isDiceTurn_ && isMainPlayer_ && !autoMove_->IsInAutoMove();
}

void DiceRollManager::Subscribe() {
    subscriptions_ = {signals_->Subscribe<&DiceRollManager::OnDiceValuesReceived>(this),
                      signals_->Subscribe<&DiceRollManager::OnUsedDice>(this),
                      signals_->Subscribe<&DiceRollManager::OnAutoMoveChanged>(this),
                      signals_->Subscribe<&DiceRollManager::OnDiceActivationChanged>(this)};
    if (IsLocalPlayerPlaying()) {
        subscriptions_.push_back(signals_->Subscribe<&DiceRollManager::OnAutoMoveStarted>(this));
        subscriptions_.push_back(signals_->Subscribe<&DiceRollManager::OnMarkBothDiceUsed>(this));
    } else {
        enteredMovement_ = signals_->Subscribe<&DiceRollManager::OnRemotePlayerUseDice>(this);
    }
}

void DiceRollManager::Unsubscribe() {
    for (const auto& token : std::exchange(subscriptions_, {})) signals_->Unsubscribe(token);
    // Dice that were never shown have no services yet.
    if (enteredMovement_.IsAssigned) signals_->Unsubscribe(std::exchange(enteredMovement_, {}));
}

engine::Task<> DiceRollManager::StartTurn() {
    co_await engine::Until([this] { return Object().IsActiveInHierarchy(); });
    Unsubscribe();
    isDiceTurn_ = true;
    Subscribe();
    PrepareRollDices();
    signals_->Publish(DiceReadySignal());
}

void DiceRollManager::PrepareRollDices() {
    if (canRollDices_) return;
    canRollDices_ = true;
    isThrown_ = false;
    for (const auto& die : dices_) {
        if (!die) continue;
        die->ResetValue();
        die->Float();
    }
}

void DiceRollManager::ClickRollDicesAsLocalPlayer() {
    if (!IsLocalPlayerPlaying() || !canRollDices_) return;
    RollingDiceStarted.InvokeSafe();
    isThrown_ = true;
    signals_->Publish(DiceClickedSignal());  // answered with the values inside this call when they are known
    for (const auto& die : dices_)
        if (die) die->RollDice();
    canRollDices_ = false;
    Domain::Signals::TriggerAtomSignal step;
    step.Atom = Domain::Signals::AtomTypes::TapDice;
    signals_->Publish(step);
    sounds_->PlaySound(ZuruvevShouterKeys::DiceRoll);
}

void DiceRollManager::OnDiceValuesReceived(const RolledDiceResultReceivedSignal& signal) {
    if (!isDiceTurn_ || !signal.DiceRoll || dices_.empty() || !dices_.front()) return;
    autoRoll_ = signal.AutoRoll;
    WaitForDiceAnimationToFinishAndPublish();
    UpdateDiceValues(*signal.DiceRoll);
    canRollDices_ = false;
    if (isMainPlayer_ && !autoRoll_) return;
    rollStartTime_ = engine::Application::Current().Clock().Time();
    for (const auto& die : dices_) {
        if (!die) continue;
        const bool wasPlayed = die->IsUsed();  // before a pause or on a lost line
        die->RollDice();
        if (wasPlayed) StartRoutine(UseAfterRoll(die->CurrentValue()));
    }
    sounds_->PlaySound(ZuruvevShouterKeys::DiceRoll);
}

void DiceRollManager::UpdateDiceValues(const Domain::Models::DiceRoll& roll) {
    // The last dice of a roll are shown; views without one have no face.
    const int skipped = std::max(0, int(roll.Dice.size()) - int(dices_.size()));
    for (std::size_t i = 0; i < dices_.size(); ++i) {
        if (!dices_[i]) continue;
        const std::size_t at = i + std::size_t(skipped);
        const Domain::Models::Dice* die = at < roll.Dice.size() ? &roll.Dice[at] : nullptr;
        // What nobody threw here was rolled before a pause or on a lost line, and falls by itself.
        dices_[i]->SetCurrentValue(die ? die->Value : DiceBehaviour::INVALID_VALUE, autoRoll_, !isThrown_);
        if (!die || die->Used || !dices_[i]->HasFace()) dices_[i]->Use();
    }
}

engine::Task<> DiceRollManager::WaitForDiceAnimationToFinishAndPublish() {
    FinishedDiceAnimationSignal finished;
    finished.IsLocal = seats_->IsLocalTurn();
    finished.IsAutoActive = autoMove_->IsInAutoMove();
    co_await dices_.front()->WaitForFinishAnimation();
    signals_->Publish(finished);
    CheckForReRoll();
}

void DiceRollManager::CheckForReRoll() {
    if (config_->IsReRollEnabled()) {
        // Another roll may wait for its tap by now, which is neither for sale nor to be accepted yet.
        if (IsLocalPlayerPlaying() && isThrown_ && !canRollDices_ && reRoll_) reRoll_->CheckForReRoll();
        return;
    }
    if (reRoll_) reRoll_->CloseOffer();
    ReRollDecisionTakenSignal decision;
    decision.RejectedReRoll = true;
    signals_->Publish(decision);
}

void DiceRollManager::ReRollDices() {
    if (!config_->IsReRollEnabled() || !reRoll_ || !reRoll_->EnoughCreditsForReRoll()) return;
    sounds_->PlaySound(ZuruvevShouterKeys::DiceRoll);
    reRoll_->ReRoll();
    for (const auto& die : dices_)
        if (die) die->RollDice();
}

void DiceRollManager::KeepRolledDice() {
    if (reRoll_) reRoll_->PublishReRollDecision(true);
}

void DiceRollManager::UseDice(int value) {
    for (const auto& die : dices_) {
        if (!die || die->IsUsed() || die->CurrentValue() != value) continue;
        die->Use();
        return;
    }
}

void DiceRollManager::OnUsedDice(const SelectedDiceSignal& signal) {
    for (const int value : std::vector<int>(signal.DiceValues)) UseDice(value);
}

void DiceRollManager::OnMarkBothDiceUsed(const MarkBothDiceUsedSignal&) {
    for (const auto& die : dices_)
        if (die) UseDice(die->CurrentValue());
}

void DiceRollManager::OnAutoMoveStarted(const AutoMoveStateStartedSignal&) {
    if (!enteredMovement_.IsAssigned)
        enteredMovement_ = signals_->Subscribe<&DiceRollManager::OnRemotePlayerUseDice>(this);
}

/// The player has the seat again, and marks the dice with each choice.
void DiceRollManager::OnAutoMoveChanged(const ChangeAutoMoveStateSignal& signal) {
    if (signal.Activate) return;
    Unsubscribe();
    Subscribe();
}

void DiceRollManager::OnRemotePlayerUseDice(const EnteredMovementSignal& signal) {
    if (!signal.SimulatedMovement || !signal.SimulatedMovement->DoesConsumeDice || !IsRunning()) return;
    for (const int value : signal.SimulatedMovement->RollValues) StartRoutine(UseAfterRoll(value));
}

/// A die that another player has used turns so no earlier than its roll has been seen.
engine::Routine DiceRollManager::UseAfterRoll(int value) {
    const float rollTime = dices_.empty() || !dices_.front() ? 0 : dices_.front()->GetRollTime();
    co_await engine::Until(
        [this, rollTime] { return engine::Application::Current().Clock().Time() - rollStartTime_ >= rollTime; });
    UseDice(value);
}

void DiceRollManager::OnDiceActivationChanged(const ChangeDiceActivationStateSignal& signal) {
    for (const auto& button : diceButtons_)
        if (button) button->SetInteractable(signal.Activate);
}

void DiceRollManager::EndTurn() {
    Unsubscribe();
    if (reRoll_) reRoll_->EndTurn();
    isDiceTurn_ = canRollDices_ = autoRoll_ = isThrown_ = false;
    for (const auto& die : dices_)
        if (die) die->Use();
}

void DiceRollManager::SetPlayerZone(int zone) {
    if (reRoll_) reRoll_->SetPlayerZone(zone);
}

void DiceRollManager::KeepDice(std::size_t count) {
    for (; dices_.size() > count; dices_.pop_back())
        if (dices_.back()) dices_.back()->Object().SetActive(false);
}

void DiceRollManager::SetReRoll(ReRollManager& offer) {
    reRoll_ = &offer;
    offer.OnTap(engine::Delegate<void()>::Of<&DiceRollManager::ReRollDices>(this));
}

void DiceRollManager::SetDiceSkin(const std::string& url) {
    for (const auto& die : dices_)
        if (die) die->SetSkin(url);
}

}  // namespace TandrelRudivirod::Presentation::Dices
