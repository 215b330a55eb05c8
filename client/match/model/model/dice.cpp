#include "client/match/model/model/dice.h"

namespace TandrelRudivirod::Domain::Models {

void Dice::UpdateObject(const KestrowLib::ServerObject& source) {
    Value = source.GetInt("diceValue", 0);
    Used = source.GetBool("used", false);
}

std::string DiceRoll::ToString() const {
    if (Dice.empty()) return {};
    std::string text = "[DiceRoll] Dice:\n";
    for (const auto& dice : Dice) text += "-- " + std::to_string(dice.Value);
    return text;
}

void DiceRoll::UpdateObject(const KestrowLib::ServerObject& source) { source.Read("dices", Dice); }

std::string DiceRolls::ToString() const {
    if (DiceRoll.empty()) return {};
    std::string text = "[DiceRollS] Dice Rolls:\n";
    for (std::size_t i = 0; i < DiceRoll.size(); ++i)
        text += "- Roll[" + std::to_string(i) + "]:\n" + DiceRoll[i].ToString() + "\n";
    return text;
}

void DiceRolls::UpdateObject(const KestrowLib::ServerObject& source) { source.Read("diceRolls", DiceRoll); }

void ReRollInfo::UpdateObject(const KestrowLib::ServerObject& source) {
    RerollPrices = source.GetIntArray("rerollPrices");
    CurrentReroll = source.GetInt("currentReroll", 0);
}

void DiceContainer::UpdateObject(const KestrowLib::ServerObject& source) {
    source.Read("pendingDiceRoll", PendingDiceRoll);
    source.Read("currentDiceRoll", CurrentDiceRoll);
    source.Read("lastDiceRoll", LastDiceRoll);
    source.Read("rerollInfo", ReRollInfo);
}

}  // namespace TandrelRudivirod::Domain::Models
