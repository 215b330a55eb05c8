/*
 * Follows one pawn from its arrival through the side effects of its movement to the state it rests
 * in. An arrival updates the square, then either ends the movement at once or starts a coroutine
 * that goes through the effects in order. A kill breaks that sequence off and keeps LastMovement,
 * because the pawns' states controller sends the pawn on after the blow; its next arrival has no
 * effects left and closes the movement. Signals about death, remaining movements and rejected dice
 * act on the same controller beside this.
 */
#include "client/match/board/pawns/pawn_side_effects_controller.h"

#include <algorithm>

#include "client/match/board/pawns/kill_states.h"
#include "client/match/board/pawns/pawn_states_controller.h"
#include "client/match/board/pawns/scale_signal.h"

namespace TandrelRudivirod::Domain::StateMachines::Pawns {

using Models::MovementSideEffect;

namespace {

/// A pawn that kills on its way out of home stands on a safe square, or bars it, only after the blow.
std::vector<MovementSideEffect> EffectsToPlay(const Models::Movement& movement) {
    // A copy, so the movement keeps its full list. SideEffects must be set, which OnArrived checks
    // before it calls.
    auto effects = *movement.SideEffects;
    const auto has = [&](MovementSideEffect effect) { return movement.HasSideEffect(effect); };
    if (!has(MovementSideEffect::KILL) || !has(MovementSideEffect::HALL)) return effects;
    if (!has(MovementSideEffect::MOVE_TO_SAFE) || !has(MovementSideEffect::BRIDGE)) return effects;
    // Reached only when all four effects are present. The list HALL, MOVE_TO_SAFE, BRIDGE, KILL
    // becomes HALL, KILL, so the blow comes first.
    for (const MovementSideEffect early : {MovementSideEffect::MOVE_TO_SAFE, MovementSideEffect::BRIDGE})
        effects.erase(std::find(effects.begin(), effects.end(), early));
    return effects;
}

}  // namespace

void PawnSideEffectsController::Describe(engine::ClassBuilder<PawnSideEffectsController>& type) {
    type.Inject(&PawnSideEffectsController::signals_)
        .Inject(&PawnSideEffectsController::autoMove_)
        .Inject(&PawnSideEffectsController::choice_);
}

void PawnSideEffectsController::PostInjection() {
    signals_->Subscribe<&PawnSideEffectsController::OnFinishedMovement>(this);
    signals_->Subscribe<&PawnSideEffectsController::OnPreKill>(this);
    signals_->Subscribe<&PawnSideEffectsController::OnPawnDie>(this);
    signals_->Subscribe<&PawnSideEffectsController::OnCurrentMovementsChanged>(this);
    signals_->Subscribe<&PawnSideEffectsController::OnReRoll>(this);
}

void PawnSideEffectsController::OnArrived(const Models::PawnId& pawn) {
    // Arrivals of all pawns are heard here. One without a movement being played has nothing to
    // finish.
    if (pawn != controller_->Pawn().PawnId || !controller_->LastMovement) return;
    // A reference of its own keeps the record alive even if LastMovement is cleared or replaced
    // meanwhile.
    const auto movement = controller_->LastMovement;
    // The square comes before any state change, so that states and the goal message see where the
    // pawn now stands.
    controller_->UpdateSquare(movement->ToSquare.SquareId);
    run_ = engine::CancellationSource();
    if (movement->HasSideEffects()) {
        Play(EffectsToPlay(*movement), run_.Token());
    } else {
        controller_->Change(*controller_->States().Idle);
        controller_->LastMovement = nullptr;
    }
}

engine::Task<> PawnSideEffectsController::Play(Effects effects, engine::CancellationToken run) {
    for (const MovementSideEffect effect : effects) {
        // HALL has no state of its own; it only counts in the choice that ResetPawnState makes.
        if (effect == MovementSideEffect::HALL) continue;
        // The figure's feedback plays these two and the pawn keeps its state. They are the only
        // effects the loop waits for.
        if (effect == MovementSideEffect::BLOCKED_END || effect == MovementSideEffect::BLOCKED_SQUARE) {
            co_await engine::WithCancellation(controller_->Figure().Feedback->Play(effect), run);
            if (!controller_->LastMovement) co_return;  // another pawn moves by now
            continue;
        }
        controller_->Change(StateOf(effect));
        // If the run was cancelled by now, the exception leaves the loop here, and the final reset
        // can't overwrite the state of a newer movement.
        run.ThrowIfCancelled();
        if (effect == MovementSideEffect::KILL) co_return;  // the movement goes on after the blow, without the rest
        if (effect == MovementSideEffect::ARRIVED_TO_END) OnGoalReached();
    }
    ResetPawnState(effects);
}

PawnState& PawnSideEffectsController::StateOf(MovementSideEffect effect) const {
    const PawnStatesProvider& states = controller_->States();
    // Both ways onto a safe square share one state, and effects without a case fall back to Idle.
    switch (effect) {
        case MovementSideEffect::BLOCKED_HOME:
            return *states.StayAtHome;
        case MovementSideEffect::ARRIVED_TO_END:
            return *states.GoalReached;
        case MovementSideEffect::BRIDGE:
            return *states.Barrier;
        case MovementSideEffect::KILL:
            return *states.KillEnemy;
        case MovementSideEffect::ENTER_CORRIDOR:
            return *states.CorridorReached;
        case MovementSideEffect::MOVE_TO_SAFE:
        case MovementSideEffect::SAFE_TO_SAFE:
            return *states.SaveBoxReached;
        default:
            return *states.Idle;
    }
}

void PawnSideEffectsController::OnGoalReached() {
    // Set before the loop ends, as ResetPawnState reads it to keep the pawn from being offered
    // again.
    hasReachedEnd_ = true;
    Signals::Game::ScaleSignal smaller;
    smaller.Pawn = controller_->Pawn().PawnId;
    smaller.Scale = Signals::Game::ScaleSignal::ScaleType::NEGATIVE;
    signals_->Publish(smaller);
    controller_->ShowMovementMessage(controller_->Pawn().SquareId);
}

void PawnSideEffectsController::ResetPawnState(const Effects& effects) {
    const auto has = [&](MovementSideEffect effect) {
        return std::find(effects.begin(), effects.end(), effect) != effects.end();
    };
    const bool staysInPlay =
        controller_->IsSelectable && !controller_->NoMoreMovements && !autoMove_->IsInAutoMove() && !hasReachedEnd_;
    // While a choice is mandatory, only a pawn that entered the corridor, or left the hall for a
    // safe square, gets ready again. HALL alone isn't enough: such a pawn goes to Idle.
    const bool canBeChosen = !choice_->Mandatory || has(MovementSideEffect::ENTER_CORRIDOR) ||
                             (has(MovementSideEffect::HALL) && has(MovementSideEffect::MOVE_TO_SAFE));
    const auto& states = controller_->States();
    // A pawn that is in the chosen state already doesn't enter it anew.
    controller_->Change(staysInPlay && canBeChosen ? *states.SelectionReady : *states.Idle, false);
}

void PawnSideEffectsController::OnPawnDie(const Signals::Game::DiePawnSignal& signal) {
    if (signal.Pawn != controller_->Pawn().PawnId) return;
    DieState& die = *controller_->States().Die;
    // Handed over before the change, so that the state has its target when it is entered.
    die.SquareId = signal.To;
    controller_->Change(die);
}

void PawnSideEffectsController::OnCurrentMovementsChanged(
    const Signals::UserVars::CurrentMovementsChangeSignal& signal) {
    // Becomes true only for a pawn that is selectable at this moment, and false again as soon as
    // movements are reported.
    controller_->NoMoreMovements = !signal.HasMovements() && controller_->IsSelectable;
}

void PawnSideEffectsController::OnReRoll(const Game::Signals::RejectedDiceSignal&) {
    if (controller_->IsSelectable) controller_->Change(*controller_->States().Idle, false);
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Pawns
