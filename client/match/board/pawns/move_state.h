#pragma once

#include "client/match/board/pawns/movements.h"
#include "client/match/board/pawns/pawn_state.h"
#include "client/match/board/positions/square_position_provider.h"
#include "client/match/model/providers/pawns_provider.h"
#include "client/match/model/providers/player_status_provider.h"
#include "client/screens/fx/sound/sound_manager.h"

namespace TandrelRudivirod::Domain::StateMachines::Pawns {

/// Plays the controller's movement on the board, up to the arrival or, when it kills, up to the blow.
class MoveState : public PawnState {
public:
    static void Describe(engine::ClassBuilder<MoveState>& type);
    ~MoveState() override { StopSliding(); }
    void Enter() override;
    void Exit() override;

private:
    void Move(Presentation::BaseMovement& way, const std::vector<engine::Vec3>& path);
    void StopMoving();
    void StopSliding();
    engine::Task<> EnterPortal(engine::CancellationToken run);
    engine::Task<> LeavePortal(engine::CancellationToken run);

    void OnStarted();
    void OnWayPoint();
    void OnArrived();
    template <class TSignal>
    void Announce(bool hasKill);

    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::React::ISignalBus> signals_;
    KestrowLib::IOC::ServiceBridge<Application::Shouter::ISoundManager> sounds_;
    KestrowLib::IOC::ServiceBridge<Board::ISquarePositionProvider> positions_;
    KestrowLib::IOC::ServiceBridge<Providers::IPawnsProvider> pawns_;
    KestrowLib::IOC::ServiceBridge<Providers::IPlayerStatusProvider> seats_;

    std::shared_ptr<Models::Movement> movement_;
    Presentation::MovementType type_{};
    engine::Ref<Presentation::BaseMovement> way_;  ///< while the pawn is on it
    bool isSliding_ = false;                       ///< and heard, on and on
    engine::CancellationSource run_;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Pawns
