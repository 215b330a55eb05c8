#pragma once

#include <map>
#include <vector>

#include "client/base/core/game_names.h"
#include "client/match/model/composition/game_mode_controller.h"
#include "client/match/model/providers/last_timer_provider.h"
#include "client/match/ui/boxes/player_box.h"

namespace TandrelRudivirod::Presentation {

/// Moves the turn from box to box: lets the one on turn play, with its time and its dice. The first box is that of the
/// player at this device, the others follow in the order of play.
class PlayerTurnManager : public Actor {
public:
    static void Describe(ClassBuilder<PlayerTurnManager>& type);

    const std::vector<Ref<PlayerBox>>& Players() const { return players_; }

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    /// The time of a turn that isn't on the screen yet: the server may be ahead.
    struct QueuedTimer {
        float seconds = 0;
        float arrival = 0;
    };
    static constexpr int NextTurn = -1;  ///< in place of a zone: whoever it is

    engine::Task<> SetTurnDataWhenPlayerIsReady();
    void SetTurnData(bool isLocalTurn, bool comesFromSignal);
    void SetCurrentPlayerData(int zone);
    void EndForgottenTurn();
    void CheckTurnAndVibrate(bool isLocalTurn);
    void CheckForInitialTurnTimer();

    void OnTurnStarted(const Domain::Signals::Game::StartedTurnSignal& signal);
    void OnTurnEnded(const Domain::Signals::Game::EndedTurnSignal&);
    void OnLastTimerChanged(const Domain::Signals::RoomVars::LastTimerChangedSignal& signal);
    void OnPrepareRoll(const Domain::Signals::Game::PrepareRollDiceSignal&) { OnPrepareRollDices(); }
    engine::Task<> OnPrepareRollDices();
    void OnReRoll(const Domain::StateMachines::Game::Signals::RejectedDiceSignal&) { reRolled_ = true; }
    void OnRecoveredFromBackground(const Domain::Signals::Game::RecoveredFromBackgroundSignal&) {
        reRolled_ = false;
        FollowServer();
    }
    /// The match is shown where the server has it.
    void FollowServer() { SetCurrentPlayerData(seats_->GetCurrentPlayerZone()); }

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Domain::Providers::IPlayerStatusProvider> seats_;
    ServiceBridge<Domain::Providers::IStatusProvider> status_;
    ServiceBridge<Application::Shouter::ISoundManager> sounds_;
    ServiceBridge<Domain::GameFramework::IGameModeController> match_;
    ServiceBridge<Domain::GameFramework::IGameModeLoader> modes_;

    std::vector<Ref<PlayerBox>> players_;
    Ref<PlayerBox> currentPlayerBox_;  ///< none between turns
    Ref<PlayerBox> playingBox_;        ///< whose turn was started
    int currentPlayerZone_ = -1;
    std::map<int, QueuedTimer> queuedTimers_;  ///< the newest of each zone
    bool reRolled_ = false;                    ///< the next roll needs no tap, so the dice aren't armed for it
};

}  // namespace TandrelRudivirod::Presentation
