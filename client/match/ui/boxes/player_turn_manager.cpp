#include "client/match/ui/boxes/player_turn_manager.h"

#include "client/base/core/neighbours/connection_events.h"
#include "client/servers/settings/records/vibration.h"
#include "engine/app/application.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Presentation {

using namespace Domain::Signals;

void PlayerTurnManager::Describe(ClassBuilder<PlayerTurnManager>& type) {
    type.Base<Actor>()
        .Inject(&PlayerTurnManager::signals_)
        .Inject(&PlayerTurnManager::seats_)
        .Inject(&PlayerTurnManager::status_)
        .Inject(&PlayerTurnManager::sounds_)
        .Inject(&PlayerTurnManager::match_)
        .Inject(&PlayerTurnManager::modes_)
        .Field("players", &PlayerTurnManager::players_);
}

void PlayerTurnManager::OnAwake() {
    Actor::OnAwake();
    // The boxes lie counter-clockwise around the board, and Ludo is played clockwise.
    if (modes_->SelectedGameMode() == Domain::GameFramework::GameMode::Ludo && players_.size() == 4)
        std::swap(players_[1], players_[3]);
    signals_->Subscribe<&PlayerTurnManager::OnLastTimerChanged>(this);
    signals_->Subscribe<&PlayerTurnManager::OnTurnStarted>(this);
    signals_->Subscribe<&PlayerTurnManager::OnPrepareRoll>(this);
    signals_->Subscribe<&PlayerTurnManager::OnTurnEnded>(this);
    signals_->Subscribe<&PlayerTurnManager::OnReRoll>(this);
    signals_->Subscribe<&PlayerTurnManager::OnRecoveredFromBackground>(this);
    KestrowLib::ConnectionEvents::OnRecoveredConnection.AddListener<&PlayerTurnManager::FollowServer>(this);
}

void PlayerTurnManager::OnStart() {
    Actor::OnStart();
    SetTurnDataWhenPlayerIsReady();
}

/// For a match that is entered in the midst of a turn.
engine::Task<> PlayerTurnManager::SetTurnDataWhenPlayerIsReady() {
    co_await match_->PlayersCreatedCompletionSource.Task();
    if (currentPlayerBox_) co_return;  // its turn has begun meanwhile
    SetCurrentPlayerData(seats_->GetCurrentPlayerZone());
    SetTurnData(seats_->IsLocalTurn(), false);
}

void PlayerTurnManager::OnTurnStarted(const Game::StartedTurnSignal& signal) {
    // What is shown may lie behind the server.
    SetCurrentPlayerData(signal.PlayerTurnZone >= 0 ? signal.PlayerTurnZone : seats_->GetCurrentPlayerZone());
    SetTurnData(signal.IsLocalTurn, true);
}

void PlayerTurnManager::SetTurnData(bool isLocalTurn, bool comesFromSignal) {
    CheckTurnAndVibrate(isLocalTurn);
    if (!currentPlayerBox_) return;
    if (comesFromSignal) {
        EndForgottenTurn();
        currentPlayerBox_->StartTurn();
        playingBox_ = currentPlayerBox_;
    } else {
        currentPlayerBox_->ActivateDiceStack();
    }
    CheckForInitialTurnTimer();
}

/// After a pause or on a lost line nobody tells its end.
void PlayerTurnManager::EndForgottenTurn() {
    if (!playingBox_ || playingBox_ == currentPlayerBox_) return;
    playingBox_->EndTurn();
    playingBox_->StopTimer();
}

void PlayerTurnManager::SetCurrentPlayerData(int zone) {
    currentPlayerZone_ = zone;
    currentPlayerBox_ = nullptr;
    for (const auto& box : players_)
        if (!currentPlayerBox_ && box && zone >= 0 && box->PlayerZone() == zone) currentPlayerBox_ = box;
}

void PlayerTurnManager::CheckTurnAndVibrate(bool isLocalTurn) {
    if (!isLocalTurn) return;
    sounds_->PlaySound(Application::Shouter::ZuruvevShouterKeys::TurnStart);
    Kestrow::SDK::Vibration::VibrationManager::Vibrate();
}

void PlayerTurnManager::CheckForInitialTurnTimer() {
    QueuedTimer newest;
    for (const int zone : {currentPlayerZone_, NextTurn}) {
        const auto timer = queuedTimers_.extract(zone);
        if (timer && timer.mapped().arrival >= newest.arrival) newest = timer.mapped();
    }
    if (newest.seconds <= 0) return;
    currentPlayerBox_->StartTimer(newest.seconds - (engine::Application::Current().Clock().Time() - newest.arrival));
}

void PlayerTurnManager::OnLastTimerChanged(const RoomVars::LastTimerChangedSignal& signal) {
    if (signal.IsReRoll) return;  // that of the offer of other dice
    const int zone = seats_->GetCurrentPlayerZone();
    const bool isShown = currentPlayerBox_ && currentPlayerZone_ == zone;
    const QueuedTimer timer{signal.TimerSeconds, float(engine::Application::Current().Clock().Time())};
    queuedTimers_[zone] = timer;
    // The server may tell later whose turn it is.
    const bool isBetweenTurns = !currentPlayerBox_ || status_->IsInState(Domain::Models::GameStateType::END_TURN);
    if (isBetweenTurns) queuedTimers_[NextTurn] = timer;
    if (isShown) currentPlayerBox_->StartTimer(signal.TimerSeconds);
}

engine::Task<> PlayerTurnManager::OnPrepareRollDices() {
    co_await engine::Until([this] { return bool(currentPlayerBox_); });
    if (!std::exchange(reRolled_, false)) currentPlayerBox_->PrepareRollDices();
}

void PlayerTurnManager::OnTurnEnded(const Game::EndedTurnSignal&) {
    reRolled_ = false;
    if (!currentPlayerBox_) return;
    currentPlayerBox_->EndTurn();
    currentPlayerBox_->StopTimer();
    currentPlayerBox_ = playingBox_ = nullptr;
    // What came for this turn is over with it, unless the seat has its next one already.
    if (seats_->GetCurrentPlayerZone() != currentPlayerZone_) queuedTimers_.erase(currentPlayerZone_);
}

}  // namespace TandrelRudivirod::Presentation
