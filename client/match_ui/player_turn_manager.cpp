#include "client/match_ui/player_turn_manager.h"

#include "client/match_ui/seat_look.h"
#include "client/turn/states/turn_state.h"

namespace TandrelRudivirod::Presentation {

using namespace Domain::Signals;
using Application::Shouter::ZuruvevShouterKeys;

void PlayerTurnManager::Describe(ClassBuilder<PlayerTurnManager>& type) {
    type.Base<Actor>()
        .Inject(&PlayerTurnManager::signals_)
        .Inject(&PlayerTurnManager::sounds_)
        .Inject(&PlayerTurnManager::seats_)
        .Inject(&PlayerTurnManager::timer_)
        .Inject(&PlayerTurnManager::autoMove_)
        .Inject(&PlayerTurnManager::absent_)
        .Inject(&PlayerTurnManager::match_)
        .Inject(&PlayerTurnManager::modes_)
        .Field("boxes", &PlayerTurnManager::boxes_)
        .Field("takeBack", &PlayerTurnManager::takeBack_)
        .Field("reRoll", &PlayerTurnManager::reRoll_)
        .Field("rollButton", &PlayerTurnManager::rollButton_);
}

void PlayerTurnManager::OnStart() {
    Actor::OnStart();
    signals_->Subscribe<&PlayerTurnManager::OnPlayers>(this);
    signals_->Subscribe<&PlayerTurnManager::OnStartedTurn>(this);
    signals_->Subscribe<&PlayerTurnManager::OnPrepareRollDice>(this);
    signals_->Subscribe<&PlayerTurnManager::OnEndedTurn>(this);
    signals_->Subscribe<&PlayerTurnManager::OnReRoll>(this);
    signals_->Subscribe<&PlayerTurnManager::OnRecoveredFromBackground>(this);
    signals_->Subscribe<&PlayerTurnManager::OnAutoMoveState>(this);
    signals_->Subscribe<&PlayerTurnManager::OnTimer>(this);
    signals_->Subscribe<&PlayerTurnManager::OnMovementStarted>(this);
    signals_->Subscribe<&PlayerTurnManager::OnMovementFinished>(this);
    autoMove_->AutoMoveChange.AddListener<&PlayerTurnManager::OnAutoMove>(this);
    if (takeBack_) {
        takeBack_->OnTap(engine::Delegate<void()>::Of<&PlayerTurnManager::OnTakeSeatBack>(this));
        takeBack_->Object().SetActive(false);
    }
    for (const auto& box : boxes_) {
        if (box) box->Object().SetActive(false);
    }
    if (PlayerBox* own = boxes_.empty() ? nullptr : boxes_.front().Get()) {
        if (own->Timer()) own->Timer()->Ended.AddListener<&PlayerTurnManager::OnLocalTimeOver>(this);
        if (own->Dice() && reRoll_) own->Dice()->SetReRoll(*reRoll_);
        if (own->Dice() && rollButton_)
            rollButton_->OnTap(
                engine::Delegate<void()>::Of<&Dices::DiceRollManager::ClickRollDicesAsLocalPlayer>(own->Dice()));
    }
    FillBoxes();
}

PlayerBox* PlayerTurnManager::BoxOf(int zone) const {
    for (const auto& box : boxes_)
        if (box && zone >= 0 && box->Zone() == zone) return box.Get();
    return nullptr;
}

void PlayerTurnManager::FillBoxes() {
    const auto seats = seats_->Status();
    if (!seats || seats->Players.empty()) return;
    const int local = seats_->GetLocalPlayerZone();
    const bool isLudo = modes_->SelectedGameMode() == Domain::GameFramework::GameMode::Ludo;
    for (const auto& player : seats->Players) {
        const auto place = std::size_t(SeatLook::PlaceOf(player.Position, local, isLudo));
        if (place < boxes_.size() && boxes_[place]) boxes_[place]->Fill(player, player.Position == local, isLudo);
    }
    match_->PlayersCreatedCompletionSource.Complete();
}

void PlayerTurnManager::SetCurrentPlayerData(int zone) {
    if (PlayerBox* former = zone == playing_ ? nullptr : CurrentBox()) former->EndTurn();
    playing_ = zone;
}

void PlayerTurnManager::OnRecoveredFromBackground(const Game::RecoveredFromBackgroundSignal&) {
    SetCurrentPlayerData(seats_->GetCurrentPlayerZone());
    reRolled_ = false;
    OnAutoMove(autoMove_->AutoMove());
}

void PlayerTurnManager::OnStartedTurn(const Game::StartedTurnSignal& signal) {
    SetCurrentPlayerData(signal.PlayerTurnZone);
    isPawnMoving_ = false;
    heldTime_ = 0;
    PlayerBox* box = CurrentBox();
    if (!box) return;
    if (signal.IsLocalTurn) sounds_->PlaySound(ZuruvevShouterKeys::TurnStart);
    box->StartTurn();
    box->ShowAutoMove(signal.IsLocalTurn && autoMove_->AutoMove());
    if (const auto timer = timer_->TurnTimer(); timer && !timer->IsReRoll && box->Timer())
        box->Timer()->StartTimer(float(timer->TimerDuration) / 1000);
}

void PlayerTurnManager::OnPrepareRollDice(const Game::PrepareRollDiceSignal&) {
    if (std::exchange(reRolled_, false)) return;
    if (PlayerBox* box = CurrentBox()) box->PrepareRollDices();
}

void PlayerTurnManager::OnEndedTurn(const Game::EndedTurnSignal&) {
    if (PlayerBox* box = CurrentBox()) box->EndTurn();
    playing_ = -1;
}

void PlayerTurnManager::OnTimer(const RoomVars::LastTimerChangedSignal& signal) {
    PlayerBox* box = CurrentBox();
    if (signal.IsReRoll || !box || !box->Timer()) return;
    if (isPawnMoving_)
        heldTime_ = signal.TimerSeconds;
    else
        box->Timer()->StartTimer(signal.TimerSeconds);
}

void PlayerTurnManager::OnMovementStarted(const Game::EnteredMovementSignal&) {
    isPawnMoving_ = true;
    if (PlayerBox* box = CurrentBox(); box && box->Timer()) box->Timer()->PauseTimer();
}

void PlayerTurnManager::OnMovementFinished(const Game::FinishedMovementSignal&) {
    isPawnMoving_ = false;
    const float seconds = std::exchange(heldTime_, 0.f);
    if (PlayerBox* box = CurrentBox(); seconds > 0 && box && box->Timer()) box->Timer()->StartTimer(seconds);
}

void PlayerTurnManager::OnAutoMove(bool on) {
    const bool isLocal = on && seats_->IsLocalTurn();
    if (takeBack_) takeBack_->Object().SetActive(isLocal || (on && takeBack_->Object().IsActive()));
    if (PlayerBox* own = BoxOf(seats_->GetLocalPlayerZone())) own->ShowAutoMove(isLocal);
}

void PlayerTurnManager::OnTakeSeatBack() {
    sounds_->PlaySound(ZuruvevShouterKeys::GameTap01);
    takeBack_->Object().SetActive(false);
    signals_->Publish(Game::ManualAutoMoveDeactivationSignal());
}

/// The server plays on for a player whose time is over.
void PlayerTurnManager::OnLocalTimeOver() { Domain::StateMachines::Game::IsAccepted(absent_->SendAsync(true)); }

}  // namespace TandrelRudivirod::Presentation
