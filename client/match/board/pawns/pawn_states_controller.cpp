/*
 * Holds the state machine of one pawn and changes it as the turn goes on: selectable, selected,
 * moving, and back to rest. Signals go to all pawns, so handlers compare ids or look at the
 * current state before they act. An entered movement is copied into LastMovement, which the side
 * effects controller reads on arrival and which is cleared when another pawn moves. SyncPosition
 * cuts across this and puts the pawn at rest on a given square, whatever it was doing.
 */
#include "client/match/board/pawns/pawn_states_controller.h"

#include <algorithm>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/base/core/ioc/active_container.h"
#include "client/match/board/pawns/kill_states.h"
#include "client/match/board/pieces/board_piece.h"
#include "client/match/model/model/game_signals.h"
#include "client/match/turn/signals/trigger_atom_signal.h"
#include "client/match/turn/states/turn_state.h"

namespace TandrelRudivirod::Domain::StateMachines::Pawns {

using KestrowLib::IOC::ActiveContainer;

void PawnValues::Describe(engine::ClassBuilder<PawnValues>& type) {
    type.Base<DataAsset>()
        .Field("shortMovementSteps", &PawnValues::ShortMovementSteps)
        .Field("directMovementSpeed", &PawnValues::DirectMovementSpeed)
        .Field("stepByStepMovementSpeed", &PawnValues::StepByStepMovementSpeed);
}

void PawnStatesController::Describe(engine::ClassBuilder<PawnStatesController>& type) {
    type.Inject(&PawnStatesController::signals_)
        .Inject(&PawnStatesController::positions_, engine::NotLazy)  // hears of the end of a kill before the killer
        .Inject(&PawnStatesController::board_)
        .Inject(&PawnStatesController::pawns_)
        .Inject(&PawnStatesController::dice_)
        .Inject(&PawnStatesController::acceptDice_)
        .Inject(&PawnStatesController::autoMove_)
        .Inject(&PawnStatesController::config_);
}

void PawnStatesController::PostInjection() {
    sideEffects_ = ActiveContainer::CreateInstance<PawnSideEffectsController>();
    sideEffects_->Build(*this);
    message_ = ActiveContainer::CreateInstance<BonusMoveMessage>();
    // The states are built and added to the machine before the subscriptions below, since the
    // handlers compare and change them. The machine itself starts only in Initialize.
    states_ = std::make_unique<PawnStatesProvider>(*this);
    machine_.Add(states_->GetStates());

    signals_->Subscribe<&PawnStatesController::OnSelectablePawns>(this);
    signals_->Subscribe<&PawnStatesController::OnNoSelectablePawns>(this);
    signals_->Subscribe<&PawnStatesController::OnPrepareRoll>(this);
    signals_->Subscribe<&PawnStatesController::OnEnteredInMandatoryMovement>(this);
    signals_->Subscribe<&PawnStatesController::OnEnteredMove>(this);
    signals_->Subscribe<&PawnStatesController::OnKillCompleted>(this);
    signals_->Subscribe<&PawnStatesController::OnAutoMoveStarted>(this);
    signals_->Subscribe<&PawnStatesController::OnStartedTurn>(this);
    signals_->Subscribe<&PawnStatesController::OnEndedTurn>(this);
}

PawnStatesController::~PawnStatesController() = default;

void PawnStatesController::Initialize(const Models::Pawn& pawn, PawnStatesControllerData figure) {
    pawn_ = pawn;
    // The figure must be in place before the machine starts, because states reach its parts
    // through this controller.
    figure_ = std::move(figure);
    selected_.PawnId = pawn.PawnId;
    machine_.Start(states_->Idle.get());
}

void PawnStatesController::Rest() {
    IsSelectable = false;
    Change(*states_->Idle);
}

// Choosing

void PawnStatesController::OnSelectablePawns(const Signals::Game::SelectablePawnsSignal& signal) {
    const bool isListed = std::any_of(signal.SelectablePawns.begin(), signal.SelectablePawns.end(),
                                      [this](const Models::Pawn& pawn) { return pawn.PawnId == pawn_.PawnId; });
    // During an automatic move even a listed pawn rests, so the player can't interfere with it.
    if (!isListed || autoMove_->IsInAutoMove()) return Rest();
    IsSelectable = true;
    Change(*states_->SelectionReady);
}

void PawnStatesController::OnNoSelectablePawns(const Signals::Game::NoSelectablePawnsSignal&) {
    if (IsSelectable) Rest();
}

void PawnStatesController::OnPrepareRoll(const Signals::Game::PrepareRollDiceSignal&) {
    // Cleared before Unselect, which would otherwise offer a selected pawn again by changing it to
    // SelectionReady.
    IsSelectable = false;
    // Remembered before Unselect, which may change the state; the pawn has to end in Idle either
    // way.
    const bool isSelected = IsIn(states_->Selected);
    if (isSelected) Unselect();
    if (isSelected || IsIn(states_->SelectionReady)) Change(*states_->Idle);
}

void PawnStatesController::OnEnteredInMandatoryMovement(const Signals::Game::EnteredInMandatoryMovementSignal&) {
    Change(*states_->Idle);
}

void PawnStatesController::OnAutoMoveStarted(const Signals::Game::AutoMoveStateStartedSignal&) {
    if (!IsIn(states_->Idle)) Rest();
}

bool PawnStatesController::Select() {
    // Only a pawn on offer can be taken, so a second tap on a selected pawn returns false and
    // sends nothing again.
    if (!IsIn(states_->SelectionReady)) return false;
    // The provider learns of the choice before the signal goes out, so listeners that ask it get
    // the new pawn.
    pawns_->OnPawnSelected(pawn_.PawnId);
    selected_.Selected = true;
    signals_->Publish(selected_);
    Domain::Signals::TriggerAtomSignal trigger;
    trigger.Atom = Domain::Signals::AtomTypes::SelectPawn;
    signals_->Publish(trigger);
    // Not awaited: the pawn shows as selected without waiting for the reply.
    Game::DontWaitFor(acceptDice_->SendAsync(dice_->DiceIndex));
    Change(*states_->Selected);
    return true;
}

void PawnStatesController::Unselect() {
    // The player may tap on while the pawn is on its way: then there is nothing to take back.
    const bool isOnItsWay = IsIn(states_->Move) || IsIn(states_->KillEnemy);
    // On its way the pawn keeps selected_ as it is, for ForgetSelection or SyncPosition to clear.
    // Without a selection nothing is published.
    if (!selected_.Selected || isOnItsWay) return;
    pawns_->OnPawnUnselected(pawn_.PawnId);
    selected_.Selected = false;
    signals_->Publish(selected_);
    if (IsSelectable && !autoMove_->IsInAutoMove()) Change(*states_->SelectionReady);
}

// Moving

void PawnStatesController::OnEnteredMove(const Signals::Game::EnteredMovementSignal& signal) {
    if (signal.SelectedPawn != pawn_.PawnId) {
        // Side effects that still wait for their feedback take the missing movement as the sign to
        // stop.
        LastMovement = nullptr;
        if (!IsIn(states_->Idle)) Change(*states_->Idle);
        return;
    }
    if (IsIn(states_->Move)) {
        RudivirodLogger::Rudivirod().Warning()("Trying to move but already moving");
        return;
    }
    NoMoreMovements = false;
    // A copy, because OnKillCompleted removes the side effects from it and the record in the
    // signal must keep its own.
    LastMovement = std::make_shared<Models::Movement>(*signal.SimulatedMovement);
    KilledPawn = signal.KilledPawn;
    Change(*states_->Move);
}

void PawnStatesController::OnKillCompleted(const Signals::Game::KillAnimationCompletedSignal& signal) {
    // The killer alone goes on, and only if its movement hasn't been dropped in the meantime.
    if (signal.PawnIdKiller != pawn_.PawnId || !LastMovement) return;
    LastMovement->SideEffects.reset();  // what is left is only the way
    // Back to Move for the rest of the way. The next arrival finds no side effects, goes to Idle
    // and clears LastMovement, so the kill isn't played twice.
    Change(*states_->Move);
}

void PawnStatesController::ShowMovementMessage(const Models::SquareId& goal) {
    // Whoever is home has no use for the steps, but in pairs the partner's pawns walk them.
    if (positions_->IsEndSquareFull(goal, pawn_.PawnId) && !config_->IsInPairs()) return;
    message_->Show(turnZone_, BonusMoveMessage::Type::ReachedHome, BonusMoveMessage::Type::CantMove10, 3);
}

/// As the server has it.
void PawnStatesController::RedrawBridge(const Models::SquareId& square) const {
    // A square with zone position 0 is never looked up as a board piece, so nothing is redrawn for
    // it.
    auto* piece = square.ZonePosition == 0 ? nullptr : positions_->GetBoardPiece(square);
    const bool hasBridge = board_->HasSquareBridge(square);
    // Drawn only when the highlight differs from the board's data; a piece that already shows the
    // right one is left alone.
    if (piece && piece->IsHighlighted() != hasBridge) piece->DrawBridgeHighlight(hasBridge);
}

void PawnStatesController::SyncPosition(const Models::SquareId& square) {
    // Compared before pawn_.SquareId is overwritten below. A pawn put from position 12 to 17 has
    // both squares redrawn, the one it left and the one it enters; a pawn that stays has its
    // square redrawn once.
    const bool isThere = square == pawn_.SquareId;
    RedrawBridge(pawn_.SquareId);
    if (!isThere) RedrawBridge(square);

    // An idle pawn isn't sent into Idle a second time.
    Change(*states_->Idle, false);
    // A choice that the server refused is over, too.
    if (std::exchange(selected_.Selected, false)) pawns_->OnPawnUnselected(pawn_.PawnId);
    // Has to precede the event and TellOfGoal, which reads the square from pawn_.
    pawn_.SquareId = square;
    // Only a real change of square raises the event and may count for the goal. A pawn that is
    // there already is just placed again by the signal below, so repeated syncs on the goal square
    // don't report it twice.
    if (!isThere) {
        PositionSynced.Invoke(square);
        TellOfGoal();
        return;
    }
    Signals::Game::PlacePawnSignal place;
    place.PawnId = pawn_.PawnId;
    place.SquareId = square;
    signals_->Publish(place);
}

/// The match counts who is in the goal, also those whose last steps nobody saw.
void PawnStatesController::TellOfGoal() const {
    // Squares of any other type end here without a signal.
    if (!positions_->IsSquareOfType(pawn_.SquareId, Models::SquareType::END)) return;
    Signals::Game::GoalReachedSignal reached;
    reached.PawnZone = pawn_.PawnId.Zone;
    signals_->Publish(reached);
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Pawns
