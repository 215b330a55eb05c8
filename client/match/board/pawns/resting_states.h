#pragma once

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/react/i_signal_bus.h"
#include "client/match/board/pawns/pawn_state.h"
#include "client/match/model/providers/player_status_provider.h"
#include "client/screens/fx/sound/sound_manager.h"

// The states in which a pawn waits, and those that mark how it arrived. They do their work on entry; the controller and
// the side effects lead out of them.

namespace TandrelRudivirod::Domain::StateMachines::Pawns {

class IdleState : public PawnState {
public:
    void Enter() override;
};

/// The player may choose it.
class SelectionReadyState : public PawnState {
public:
    void Enter() override;
    void Exit() override;
};

/// The player chose it.
class SelectedState : public PawnState {
public:
    static void Describe(engine::ClassBuilder<SelectedState>& type);
    void Enter() override;
    void Exit() override;

private:
    KestrowLib::IOC::ServiceBridge<Application::Shouter::ISoundManager> sounds_;
};

/// Shows one side effect of the movement that ended: blocked at home, a bridge, the corridor, a safe square.
class ArrivalState : public PawnState {
public:
    explicit ArrivalState(Models::MovementSideEffect effect) : effect_(effect) {}
    void Enter() override;

private:
    Models::MovementSideEffect effect_;
};

class GoalReachedState : public ArrivalState {
public:
    GoalReachedState() : ArrivalState(Models::MovementSideEffect::ARRIVED_TO_END) {}
    static void Describe(engine::ClassBuilder<GoalReachedState>& type);
    void Enter() override;
    /// Tells the match, which counts the pawns in the goal.
    void Exit() override;

private:
    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::React::ISignalBus> signals_;
    KestrowLib::IOC::ServiceBridge<Providers::IPlayerStatusProvider> seats_;
    KestrowLib::IOC::ServiceBridge<Application::Shouter::ISoundManager> sounds_;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Pawns
