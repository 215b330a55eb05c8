/*
 * Takes the local player from waiting for a tap to a roll that can be shown. A first roll needs
 * the tap and tells the server of it; a re-roll skips both. Either way Play waits until FindRoll
 * finds a pending roll in the status, then publishes doubles or non-doubles, and last the values.
 */
#include "client/match/turn/states/rolling_dice_state.h"

#include "client/match/turn/states/signal_wait.h"
#include "engine/tasks/scheduler.h"

namespace TandrelRudivirod::Domain::StateMachines::Game {

void RollingDiceState::Describe(engine::ClassBuilder<RollingDiceState>& type) {
    type.Base<TurnState>()
        .Inject(&RollingDiceState::dice_)
        .Inject(&RollingDiceState::acceptDice_)
        .Inject(&RollingDiceState::rolledDice_);
}

engine::Task<> RollingDiceState::Play(engine::CancellationToken run) {
    acceptDice_->Reset();
    // Listens before the dice are announced as ready, so that an early tap isn't missed.
    SignalWait<MatchSignals::DiceClickedSignal> click(signals_.Service());
    signals_->Publish(MatchSignals::PrepareRollDiceSignal());
    // Reading the flag also clears it, so one re-roll isn't taken for two.
    const bool isReRoll = std::exchange(dice_->UpdateDice, false);
    if (!isReRoll) {
        dice_->DiceIndex = 0;
        co_await click.Next(run);
        DontWaitFor(rolledDice_->SendAsync());
    }
    // The dice spin until their values are there.
    co_await engine::Until([this] { return FindRoll() != nullptr; }, run);
    MatchSignals::RolledDiceResultReceivedSignal rolled;
    rolled.DiceRoll = FindRoll();
    if (doubles_->IsDoubles(*rolled.DiceRoll)) {
        MatchSignals::RolledDoublesSignal doubles;
        doubles.IsReRoll = isReRoll;
        signals_->Publish(doubles);
    } else {
        signals_->Publish(MatchSignals::RolledNonDoublesSignal());
    }
    signals_->Publish(rolled);
}

std::shared_ptr<const Models::DiceRoll> RollingDiceState::FindRoll() const {
    const auto status = status_->Status();
    const Models::Player* player = status ? status->GetCurrentPlayerPlaying() : nullptr;
    if (!player || player->DiceContainer.PendingDiceRoll.DiceRoll.empty()) return nullptr;
    const auto& rolls = player->DiceContainer.PendingDiceRoll.DiceRoll;
    const auto index = std::size_t(dice_->DiceIndex);
    // The result shares ownership of the status, so the roll outlives a newer one. An index past
    // the end falls back to the first roll: 1 with a single roll gives 0.
    return {status, &rolls[index < rolls.size() ? index : 0]};
}

}  // namespace TandrelRudivirod::Domain::StateMachines::Game
