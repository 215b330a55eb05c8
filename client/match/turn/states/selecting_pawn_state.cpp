#include "client/match/turn/states/selecting_pawn_state.h"

#include <algorithm>

#include "client/match/turn/signals/trigger_atom_signal.h"
#include "client/match/turn/states/signal_wait.h"
#include "client/servers/settings/server/tandrel_rudivirod_game_tutorial_settings.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

using Models::GameStateType;

void SelectingPawnState::Describe(engine::ClassBuilder<SelectingPawnState>& type) {
    type.Base<ChoosingState>()
        .Inject(&SelectingPawnState::reRoll_)
        .Inject(&SelectingPawnState::pawnsProvider_)
        .Inject(&SelectingPawnState::publishPawns_)
        .Inject(&SelectingPawnState::messages_);
}

engine::Task<> SelectingPawnState::Play(engine::CancellationToken run) {
    SignalWait<MatchSignals::ReRollDecisionTakenSignal> decision(signals_.Service());
    // Taken up again, the turn may be ahead of what the server offers.
    const auto hasOffer = [this] { return GetMovements() && GetMovements()->HasValidMovement(); };
    co_await engine::Until([&] { return hasOffer() || !status_->IsInState(GameStateType::MOVING); }, run);

    TellTutorial();
    const auto movements = GetMovements();
    const auto pawns = movements ? movements->GetSelectablePawns() : std::vector<Models::Pawn>();
    const bool isMandatory = !pawns.empty() && movements->HasMandatoryMovement();

    const bool isReRollOffered = reRoll_->ActiveReRollTimer;
    if (isReRollOffered) {
        if (!isMandatory) publishPawns_->Execute(pawns, movements);
        const auto taken = co_await decision.Next(run);
        if (!KeepsRoll(taken)) co_return;
    } else if (pawns.empty() && movements && doubles_->IsDoubles(movements->DiceRoll)) {
        // Once accepted they are rolled again, and nobody could read why they move nothing.
        signals_->Publish(MatchSignals::SelectablePawnsSignal());
        co_await engine::Delay(SecondsToSeeRoll, run);
    }
    co_await AcceptRoll(run);
    if (pawns.empty() || !status_->IsInState(GameStateType::MOVING)) {
        signals_->Publish(MatchSignals::MarkBothDiceUsedSignal());
        signals_->Publish(MatchSignals::NoSelectablePawnsSignal());
        co_return;
    }
    if (!choice_->DiceRollToMovement) TellToBreakBridge(movements);
    if (isMandatory) {
        signals_->Publish(MatchSignals::EnteredInMandatoryMovementSignal());
        co_await engine::NextFrame(run);
        MatchSignals::SelectedPawnSignal selected;
        selected.PawnId = pawns.front().PawnId;
        selected.Selected = selected.Mandatory = true;
        signals_->Publish(selected);
    } else if (!isReRollOffered) {
        publishPawns_->Execute(pawns, movements);
    }
}

bool SelectingPawnState::KeepsRoll(const MatchSignals::ReRollDecisionTakenSignal& decision) {
    // Asked for too late, it would be paid for in the next turn.
    if (decision.RejectedReRoll || !status_->IsInState(GameStateType::PREPARING_MOVE)) return true;
    ++dice_->DiceIndex;
    dice_->UpdateDice = true;
    signals_->Publish(Signals::RejectedDiceSignal());
    return false;
}

void SelectingPawnState::TellTutorial() const {
    const auto stands = [this](const PawnStateHash& pawn) {
        return pawnsProvider_->IsPawnInSquare({pawn.PawnId.UId, pawn.PawnId.Zone},
                                              {pawn.Square.Zone, pawn.Square.Position});
    };
    const bool isStep =
        std::ranges::any_of(TandrelRudivirodGameTutorialSettings::Current().MovementSteps,
                            [&](const GameMovementHash& step) { return std::ranges::all_of(step.PawnState, stands); });
    if (!isStep) return;
    Domain::Signals::TriggerAtomSignal trigger;
    trigger.Atom = Domain::Signals::AtomTypes::ShowSelectablePawn;
    signals_->Publish(trigger);
}

/// Doubles must open a bridge when there is one. Who lets go of a pawn to choose another one has heard it.
void SelectingPawnState::TellToBreakBridge(const std::shared_ptr<Models::DiceRollToMovement>& movements) {
    if (!doubles_->IsDoubles(movements->DiceRoll) || !movements->HasToRemoveBridge()) return;
    if (std::exchange(toldOf_, movements).lock() == movements) return;
    messages_->Trigger(Systems::BoardMessages::IBoardMessagesService::MessageType::BreakBridge, -1);
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
