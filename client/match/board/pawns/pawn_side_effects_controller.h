/*
 * Declares the listener that turns signals about arrivals, deaths, remaining movements and
 * rejected dice into states of a single pawn. It keeps no state machine itself but works on the
 * controller it was built with, and holds only the current run and whether the goal was reached.
 */
#pragma once

#include <vector>

#include "client/base/core/ioc/service_bridge.h"
#include "client/match/model/neighbours/i_auto_move_data_transport.h"
#include "client/match/model/providers/signals.h"
#include "client/match/turn/selected_pawn_provider.h"
#include "client/match/turn/signals/turn_signals.h"

namespace TandrelRudivirod::Domain::StateMachines::Pawns {

class PawnState;
class PawnStatesController;

/// Plays what a pawn's movement did besides moving, one effect after the other, when the pawn has arrived. Then the
/// pawn can be chosen again, or rests.
class PawnSideEffectsController : public KestrowLib::IOC::IPostInjectionHook {
public:
    static void Describe(engine::ClassBuilder<PawnSideEffectsController>& type);
    void PostInjection() override;
    // Must be called before the first signal arrives, for all handlers reach the pawn through
    // controller_.
    void Build(PawnStatesController& controller) { controller_ = &controller; }

private:
    using Effects = std::vector<Models::MovementSideEffect>;

    void OnFinishedMovement(const Signals::Game::FinishedMovementSignal& signal) { OnArrived(signal.Pawn.PawnId); }
    void OnPreKill(const Signals::Game::FinishedPreKillMovementSignal& signal) { OnArrived(signal.Pawn.PawnId); }
    void OnArrived(const Models::PawnId& pawn);
    void OnPawnDie(const Signals::Game::DiePawnSignal& signal);
    void OnCurrentMovementsChanged(const Signals::UserVars::CurrentMovementsChangeSignal& signal);
    void OnReRoll(const Game::Signals::RejectedDiceSignal&);

    // Both arguments are taken by value, because the coroutine may go on after its caller has
    // returned.
    engine::Task<> Play(Effects effects, engine::CancellationToken run);
    PawnState& StateOf(Models::MovementSideEffect effect) const;
    void OnGoalReached();
    void ResetPawnState(const Effects& effects);

    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::React::ISignalBus> signals_;
    KestrowLib::IOC::ServiceBridge<Game::IAutoMoveDataTransport> autoMove_;
    KestrowLib::IOC::ServiceBridge<Providers::ISelectedPawnProvider> choice_;

    engine::Ref<PawnStatesController> controller_;
    engine::CancellationSource run_;  ///< ends with the next arrival
    // Set on reaching the goal and never cleared, so the pawn isn't made selectable after its
    // effects any more.
    bool hasReachedEnd_ = false;
};

}  // namespace TandrelRudivirod::Domain::StateMachines::Pawns
