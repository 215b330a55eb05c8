#pragma once

#include "client/match/model/neighbours/i_auto_move_data_transport.h"
#include "client/match/model/providers/auto_move_provider.h"
#include "client/match/model/providers/player_status_provider.h"
#include "client/match/model/requests/i_game_room_requests.h"
#include "client/match/turn/states/turn_state.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

class GameStateMachine;

/// Hands the local turn over to the server when the player is absent, and back again: when the player asks for it or
/// the server has noticed the player by itself. What the server did until then is still shown.
class AutoMoveStateActivationHandler : public virtual engine::Tracked {
public:
    static void Describe(engine::ClassBuilder<AutoMoveStateActivationHandler>& type);

    /// Listens from now on.
    void Build(GameStateMachine& machine);

    /// The local turn on the screen is the server's.
    bool IsRunning() const { return isRunning_; }
    /// For a turn that begins.
    void OnTurnStarted() { isRunning_ = false; }
    /// Until the server leaves the turn to the player and all that it did has been shown.
    void ChangeToAutoMoveState();

private:
    void OnAutoMoveUpdated(bool isActive);
    void OnManualDeactivation(const MatchSignals::ManualAutoMoveDeactivationSignal&) { TakeSeatBack(); }
    void TakeOver();
    engine::Task<> TakeSeatBack();
    engine::Task<> ReturnUnlessPlayed();
    engine::Task<> ReturnToPlayer();

    engine::Ref<GameStateMachine> machine_;
    Bridge<Kestrow::SDK::React::ISignalBus> signals_;
    Bridge<IAutoMoveDataTransport> transport_;
    Bridge<Providers::IAutoMoveProvider> autoMove_;
    Bridge<Providers::IPlayerStatusProvider> seats_;
    Bridge<Pawns::IPawnsPositionSync> pawns_;
    Bridge<Requests::IManualAbsentRequest> manualAbsent_;
    bool isRunning_ = false;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
