/*
 * Decides for two rulesets what doubles are and when a roll ends the turn as the third of them.
 */
#include "client/match/model/rules/double_dice_rule.h"

#include <algorithm>

namespace TandrelRudivirod::Domain::Systems::Rulesets {

bool Classic::DoubleDiceRule::IsDoubles(const Models::DiceRoll& roll) const {
    return !roll.Dice.empty() && std::all_of(roll.Dice.begin(), roll.Dice.end(), [&](const Models::Dice& dice) {
        return dice.Value == roll.Dice.front().Value;
    });
}

bool Classic::DoubleDiceRule::EndsTurn(const Models::DiceContainer& dice, const Models::DiceRoll& roll) const {
    // The two rolls before this one are kept in the container: 2-2, 5-5 and now 3-3 end the turn,
    // while 2-2, 5-4 and 3-3 don't.
    return IsDoubles(dice.LastDiceRoll) && IsDoubles(dice.CurrentDiceRoll) && IsDoubles(roll);
}

bool Ludo::DoubleDiceRule::IsDoubles(const Models::DiceRoll& roll) const {
    return !roll.Dice.empty() && roll.Dice.front().Value == 6;
}

/// Nothing moves before the last roll, so that the others still wait to be played.
bool Ludo::DoubleDiceRule::EndsTurn(const Models::DiceContainer& dice, const Models::DiceRoll& roll) const {
    // A six that has been played no longer counts towards the three.
    const auto waits = [](const Models::Dice& die) { return die.Value == 6 && !die.Used; };
    return IsDoubles(roll) && std::ranges::count_if(dice.CurrentDiceRoll.Dice, waits) == 2;
}

}  // namespace TandrelRudivirod::Domain::Systems::Rulesets
