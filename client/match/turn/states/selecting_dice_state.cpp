#include "client/match/turn/states/selecting_dice_state.h"

#include <algorithm>

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/match/turn/states/signal_wait.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {
namespace {

/// Takes a pawn out of home. A forced movement that needs it is asked for by it alone.
constexpr int ExitHomeValue = 5;
/// So that the player sees what is done for them.
constexpr float ForcedChoiceSeconds = 0.2f;

}  // namespace

void SelectingDiceState::Describe(engine::ClassBuilder<SelectingDiceState>& type) {
    type.Base<ChoosingState>().Inject(&SelectingDiceState::move_);
}

engine::Task<> SelectingDiceState::Play(engine::CancellationToken run) {
    const bool isForced = choice_->Mandatory;
    SignalWait<MatchSignals::SelectedDiceSignal> tap(signals_.Service());
    std::optional<Choice> choice;
    if (isForced) {
        choice = FindForced();
    } else {
        const auto selected = co_await tap.Next(run);
        choice = FindByDice(selected.DiceValues);
    }
    if (!choice) {  // the server has offered others meanwhile
        RudivirodLogger::Rudivirod().Warning()("[SelectingDiceState] {0} has no such movement",
                                               choice_->PawnId.ToString());
        signals_->Publish(Signals::RequestRefusedSignal());
        co_return;
    }
    co_await AcceptRoll(run);
    if (!status_->IsInState(Models::GameStateType::MOVING)) {
        signals_->Publish(Signals::SyncServerSignal());
        co_return;
    }
    if (isForced) co_await engine::Delay(ForcedChoiceSeconds, run);

    choice_->Movement = std::make_shared<Models::Movement>(std::move(choice->movement));
    choice_->Answer = IsAccepted(move_->SendAsync({choice->diceValues, choice_->PawnId}));
    if (isForced) {
        MatchSignals::SelectedDiceSignal selected;
        selected.DiceValues = choice->diceValues;
        signals_->Publish(selected);
    }
    signals_->Publish(MatchSignals::SelectedDiceFinishSignal());
}

std::vector<Models::Movement> SelectingDiceState::GetPossibleMovements() const {
    const auto movements = GetMovements();
    const auto* ofPawn = movements ? movements->GetPossibleMovementsForPawn(choice_->PawnId) : nullptr;
    return ofPawn ? *ofPawn : std::vector<Models::Movement>();
}

std::optional<SelectingDiceState::Choice> SelectingDiceState::FindForced() const {
    std::optional<Choice> withExit;
    for (auto& movement : GetPossibleMovements()) {
        const auto& values = movement.RollValues;
        if (std::find(values.begin(), values.end(), ExitHomeValue) == values.end()) return Choice{movement, values};
        if (!withExit || values.size() == 1) withExit = {movement, {ExitHomeValue}};
    }
    return withExit;
}

std::optional<SelectingDiceState::Choice> SelectingDiceState::FindByDice(const std::vector<int>& diceValues) const {
    for (auto& movement : GetPossibleMovements())
        if (movement.RollValues == diceValues) return Choice{movement, diceValues};
    return {};
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
