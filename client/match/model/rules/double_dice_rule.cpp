#include "client/match/model/rules/double_dice_rule.h"

#include <algorithm>

namespace TandrelRudivirod::Domain::Systems::Rulesets {

bool Classic::DoubleDiceRule::IsDoubles(const Models::DiceRoll& roll) const {
    return !roll.Dice.empty() && std::all_of(roll.Dice.begin(), roll.Dice.end(), [&](const Models::Dice& dice) {
        return dice.Value == roll.Dice.front().Value;
    });
}

bool Ludo::DoubleDiceRule::IsDoubles(const Models::DiceRoll& roll) const {
    return !roll.Dice.empty() && roll.Dice.front().Value == 6;
}

}  // namespace TandrelRudivirod::Domain::Systems::Rulesets
