#pragma once

#include <optional>
#include <ranges>
#include <string>
#include <vector>

#include "client/match/model/model/board.h"
#include "client/match/model/model/dice.h"

namespace TandrelRudivirod::Domain::Models {

/// A movement of one pawn, worked out by the server.
struct Movement : KestrowLib::ServerObjectWrapper<Movement> {
    /// The server also lists movements that are not allowed.
    bool ValidMove = false;
    /// False for an extra move, the reward of a kill or a goal.
    bool DoesConsumeDice = true;
    /// The values of the dice that it uses. A walked path is as long as their sum.
    std::vector<int> RollValues;
    Square FromSquare;
    Square ToSquare;
    /// None when the server listed none or one that doesn't exist, which is not the same as an empty list.
    std::optional<std::vector<MovementSideEffect>> SideEffects;

    bool HasSideEffects() const { return SideEffects && !SideEffects->empty(); }
    bool HasSideEffect(MovementSideEffect effect) const;
    bool HasKill() const { return HasSideEffect(MovementSideEffect::KILL); }
    /// Whether the other list has every effect of this movement, and maybe more.
    bool HasSameSideEffects(const std::optional<std::vector<MovementSideEffect>>& others) const;
    bool AreOriginAndDestinationEquals(const Movement& other) const;

    /// Several lines for the log.
    std::string ToString() const;

    /// Squares count as places. This one may have side effects that the other lacks.
    bool Equals(const Movement& other) const;

    void UpdateObject(const KestrowLib::ServerObject& source);
};

/// What one pawn can do with a roll.
struct MovementsByPawn : KestrowLib::ServerObjectWrapper<MovementsByPawn> {
    Models::Pawn Pawn;
    std::vector<Movement> Movements;

    bool HasValidMovement() const;
    /// Both are of one pawn, and their movements are equal one by one.
    bool Equals(const MovementsByPawn& other) const;

    void UpdateObject(const KestrowLib::ServerObject& source);
};

/// Everything that the local player can do with one roll.
struct DiceRollToMovement : KestrowLib::ServerObjectWrapper<DiceRollToMovement> {
    Models::DiceRoll DiceRoll;
    std::vector<MovementsByPawn> MovementsByPawns;

    /// The valid movements of all pawns, in their order.
    auto ValidMoves() const {
        return MovementsByPawns | std::views::transform(&MovementsByPawn::Movements) | std::views::join |
               std::views::filter(&Movement::ValidMove);
    }
    bool HasValidMovement() const;
    /// True when there is only one thing to do: all valid movements lead from the same square to the same square.
    bool HasMandatoryMovement() const;
    bool CanMoveWithExtraMove() const;
    /// True when nothing can move without removing a bridge, so also when nothing can move at all.
    bool HasToRemoveBridge() const;
    std::vector<Pawn> GetSelectablePawns() const;
    /// The valid movements of the pawn; the others are dropped from the record. None for a pawn that isn't listed.
    const std::vector<Movement>* GetPossibleMovementsForPawn(const PawnId& pawn);

    void UpdateObject(const KestrowLib::ServerObject& source);
};

/// A pawn that the last movement sent home.
struct KilledPawn : KestrowLib::ServerObjectWrapper<KilledPawn> {
    PawnId Pawn;
    SquareId To;

    void UpdateObject(const KestrowLib::ServerObject& source);
};

/// What happened in the previous step of the match.
struct LastMovement : KestrowLib::ServerObjectWrapper<LastMovement> {
    Models::Pawn Pawn;
    std::vector<Movement> Movements;
    std::optional<Models::KilledPawn> KilledPawn;

    /// The first, or none.
    const Movement* GetLastMovementByPawn() const { return Movements.empty() ? nullptr : &Movements.front(); }

    void UpdateObject(const KestrowLib::ServerObject& source);
};

}  // namespace TandrelRudivirod::Domain::Models
