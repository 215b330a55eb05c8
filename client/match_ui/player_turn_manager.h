#pragma once

#include <vector>

#include "client/core/game_names.h"
#include "client/match/composition/game_mode_controller.h"
#include "client/match/composition/i_game_mode_loader.h"
#include "client/match/providers/auto_move_provider.h"
#include "client/match/providers/last_timer_provider.h"
#include "client/match/providers/player_status_provider.h"
#include "client/match/requests/i_game_room_requests.h"
#include "client/match_ui/player_box.h"
#include "client/turn/dice/re_roll_manager.h"
#include "client/turn/signals/turn_signals.h"

namespace TandrelRudivirod::Presentation {

/// Fills the boxes around the board and lets the one on turn play. The local player sits in the first box, the others
/// follow counter-clockwise.
class PlayerTurnManager : public Actor {
public:
    static void Describe(ClassBuilder<PlayerTurnManager>& type);

    PlayerBox* BoxOf(int zone) const;
    /// Of the seat on turn, or none.
    PlayerBox* CurrentBox() const { return BoxOf(playing_); }

protected:
    void OnStart() override;

private:
    void FillBoxes();
    /// This seat has the turn now, and that of another one is over.
    void SetCurrentPlayerData(int zone);
    void OnPlayers(const Domain::Signals::RoomVars::PlayerStatusChangedSignal&) { FillBoxes(); }
    void OnStartedTurn(const Domain::Signals::Game::StartedTurnSignal& signal);
    void OnPrepareRollDice(const Domain::Signals::Game::PrepareRollDiceSignal&);
    void OnEndedTurn(const Domain::Signals::Game::EndedTurnSignal&);
    void OnTimer(const Domain::Signals::RoomVars::LastTimerChangedSignal& signal);
    void OnMovementStarted(const Domain::Signals::Game::EnteredMovementSignal&);
    void OnMovementFinished(const Domain::Signals::Game::FinishedMovementSignal&);
    void OnReRoll(const Domain::StateMachines::Game::Signals::RejectedDiceSignal&) { reRolled_ = true; }
    void OnRecoveredFromBackground(const Domain::Signals::Game::RecoveredFromBackgroundSignal&);
    void OnAutoMoveState(const Domain::Signals::Game::ChangeAutoMoveStateSignal& signal) {
        OnAutoMove(signal.Activate);
    }
    void OnAutoMove(bool on);
    void OnTakeSeatBack();
    void OnLocalTimeOver();

    ServiceBridge<ISignalBus> signals_;
    ServiceBridge<Application::Shouter::ISoundManager> sounds_;
    ServiceBridge<Domain::Providers::IPlayerStatusProvider> seats_;
    ServiceBridge<Domain::Providers::ILastTimerProvider> timer_;
    ServiceBridge<Domain::Providers::IAutoMoveProvider> autoMove_;
    ServiceBridge<Domain::Requests::IManualAbsentRequest> absent_;
    ServiceBridge<Domain::GameFramework::IGameModeController> match_;
    ServiceBridge<Domain::GameFramework::IGameModeLoader> modes_;

    std::vector<Ref<PlayerBox>> boxes_;
    Ref<engine::TapButton> takeBack_;
    Ref<Dices::ReRollManager> reRoll_;
    Ref<engine::TapButton> rollButton_;  ///< does the same as a tap on the local player's dice
    int playing_ = -1;
    float heldTime_ = 0;  ///< seconds for a timer that must wait for a pawn to arrive
    bool isPawnMoving_ = false;
    bool reRolled_ = false;  ///< the next roll needs no tap, so the dice aren't armed for it
};

}  // namespace TandrelRudivirod::Presentation
