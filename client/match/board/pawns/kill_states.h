#pragma once

#include <optional>

#include "client/base/core/react/i_signal_bus.h"
#include "client/match/board/pawns/bonus_move_message.h"
#include "client/match/board/pawns/pawn_instances_provider.h"
#include "client/match/board/pawns/pawn_state.h"
#include "client/match/board/positions/square_position_provider.h"
#include "client/match/model/composition/i_game_mode_loader.h"
#include "client/screens/fx/sequences/animation_sequence_service.h"
#include "client/screens/fx/sound/sound_manager.h"

namespace TandrelRudivirod::Domain::StateMachines::Pawns {

/// Strikes the victim of the controller's movement, sends it home and says so. Then the movement goes on.
class KillEnemyState : public PawnState {
public:
    static void Describe(engine::ClassBuilder<KillEnemyState>& type);
    void Enter() override;
    void Exit() override { run_.Cancel(); }

private:
    engine::Task<> PlaySequence(engine::CancellationToken run);
    engine::Task<> Strike(Models::PawnId killer, Models::PawnId victim, engine::CancellationToken run);
    /// As soon as the server has told whom this movement kills.
    std::optional<Models::KilledPawn> FindKilled() const;
    void Enlarge(const Models::PawnId& pawn) const;

    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::React::ISignalBus> signals_;
    KestrowLib::IOC::ServiceBridge<Providers::IPlayerStatusProvider> seats_;
    KestrowLib::IOC::ServiceBridge<Providers::ILastMovementProvider> lastMovement_;
    KestrowLib::IOC::ServiceBridge<GameFramework::IGameModeLoader> modes_;
    KestrowLib::IOC::ServiceBridge<IPawnInstancesProvider> pawns_;
    KestrowLib::IOC::ServiceBridge<Board::ISquarePositionProvider> positions_;
    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::Animation::IAnimationSequenceService> sequences_;
    std::shared_ptr<BonusMoveMessage> message_;
    engine::CancellationSource run_;
};

/// Goes home at once.
class DieState : public PawnState {
public:
    static void Describe(engine::ClassBuilder<DieState>& type);
    void Enter() override;

    Models::SquareId SquareId;

private:
    KestrowLib::IOC::ServiceBridge<Application::Shouter::ISoundManager> sounds_;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Pawns
