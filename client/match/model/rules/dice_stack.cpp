/*
 * Collects the dice that the player on turn can still play and sends them out through DiceUpdated.
 */
#include "client/match/model/rules/dice_stack.h"

#include <algorithm>
#include <iterator>

namespace TandrelRudivirod::Domain::Systems::DiceStack {

void DiceStack::Describe(engine::ClassBuilder<DiceStack>& type) {
    type.Inject(&DiceStack::status_).Inject(&DiceStack::seats_);
}

void DiceStack::UpdateDice(bool wasAutoMove) {
    std::vector<Models::Dice> stack;
    // A turn begins while the status is being told, before the players' provider has heard of it.
    const auto status = status_->Status();
    // Without a status or a player on turn the stack stays empty, and the event still goes out to
    // clear what was shown.
    if (const Models::Player* player = status ? status->GetCurrentPlayerPlaying() : nullptr) {
        const auto& current = player->DiceContainer.CurrentDiceRoll.Dice;
        std::copy_if(current.begin(), current.end(), std::back_inserter(stack),
                     [](const Models::Dice& dice) { return !dice.Used; });
        const auto& pending = player->DiceContainer.PendingDiceRoll.DiceRoll;
        // With 3 used and 5 unused, and a waiting roll of 2 and 6, the stack becomes 5, 2, 6.
        if (wasAutoMove && !pending.empty() && seats_->IsLocalTurn())
            stack.insert(stack.end(), pending.front().Dice.begin(), pending.front().Dice.end());
    }
    DiceUpdated.Invoke(stack);
}

}  // namespace TandrelRudivirod::Domain::Systems::DiceStack
