#pragma once

#include <optional>
#include <span>
#include <vector>

#include "sandbox/rules/fixed_list.h"
#include "sandbox/rules/pawns.h"

namespace sandbox::rules {

enum class SideEffect {
    ArrivedToEnd,
    Hall,  ///< out of home
    Bridge,
    RemoveBridge,
    Kill,
    EnterCorridor,
    MoveToSafe,
    SafeToSafe
};

/// One thing that one pawn may do.
struct Movement {
    PawnId pawn{};
    SquareId from{};
    SquareId to{};
    FixedList<int, 3> values{};  ///< the dice it uses, or the steps of a bonus
    bool isBonus = false;
    std::optional<PawnId> kills{};
    FixedList<SideEffect, 5> effects{};  ///< in the order in which they show

    bool Has(SideEffect effect) const { return effects.Contains(effect); }
};

/// Every movement that the seat may make with these dice, each alone and together, by pawn. A seat with all its pawns
/// in the goal moves those of its friend.
std::vector<Movement> FindMovements(const Pawns& pawns, int seat, std::span<const int> dice);

/// The same for the steps that a kill or a goal has earned.
std::vector<Movement> FindBonusMovements(const Pawns& pawns, int seat, int steps);

}  // namespace sandbox::rules
