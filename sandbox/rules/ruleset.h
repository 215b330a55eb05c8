#pragma once

#include <span>

#include "sandbox/rules/board.h"

namespace sandbox::rules {

enum class Game { Rudivirod, Ludo };

/// Where the two games differ. README.md tells the rules in words.
struct Ruleset {
    Board board;
    int dicePerRoll;
    int leavesHome;            ///< a die or a sum of this value brings a pawn onto the track
    bool mustLeaveHome;        ///< who can leave home may do nothing else
    bool doublesOpenBridges;   ///< after doubles an own bridge has to be opened, if one can be
    bool rollsBeforeMoving;    ///< doubles are rolled on first, and all the dice are played afterwards
    bool crowdsOnSafeSquares;  ///< any number of pawns share a safe square, and none of them bars the way
    bool doublesCostPawn;      ///< the third doubles in a row also sends the last moved pawn home
    int bonusForKill;          ///< steps for any one pawn; 0: one more roll instead
    int bonusForGoal;

    static const Ruleset& Of(Game game);

    /// Two equal dice, or a six where one die is rolled.
    bool IsDoubles(std::span<const int> roll) const;
};

}  // namespace sandbox::rules
