#include "sandbox/rules/ruleset.h"

namespace sandbox::rules {

const Ruleset& Ruleset::Of(Game game) {
    static const Ruleset rudivirod{.board = Board({.corridor = 7, .hallFromCorridor = 4}),
                                   .dicePerRoll = 2,
                                   .leavesHome = 5,
                                   .mustLeaveHome = true,
                                   .doublesOpenBridges = true,
                                   .rollsBeforeMoving = false,
                                   .crowdsOnSafeSquares = false,
                                   .doublesCostPawn = true,
                                   .bonusForKill = 20,
                                   .bonusForGoal = 10};
    static const Ruleset ludo{.board = Board({.corridor = 5, .hallFromCorridor = 0}),
                              .dicePerRoll = 1,
                              .leavesHome = 6,
                              .mustLeaveHome = false,
                              .doublesOpenBridges = false,
                              .rollsBeforeMoving = true,
                              .crowdsOnSafeSquares = true,
                              .doublesCostPawn = false,
                              .bonusForKill = 0,
                              .bonusForGoal = 0};
    return game == Game::Ludo ? ludo : rudivirod;
}

bool Ruleset::IsDoubles(std::span<const int> roll) const {
    return dicePerRoll == 1 ? roll.front() == 6 : roll.front() == roll.back();
}

}  // namespace sandbox::rules
