#pragma once

#include <string>
#include <vector>

#include "client/match/board/pieces/pawn_elements_provider.h"
#include "engine/math/rect.h"

namespace TandrelRudivirod::Presentation {

class IBoardItemsOrderingService;

/// Fixed places in the world, for so many pawns or more.
struct CustomPositionsGroup {
    int minAmountOfPawns = 1;
    std::vector<engine::Vec2> customPositions;
};

/// How the pawns that share a square stand.
struct PawnsDistribution {
    engine::Rect area;  ///< in the world; they spread along its longer side
    std::vector<CustomPositionsGroup> customPositionsGroups;

    // Pawns on fixed places can be sorted by them instead of by their height on the screen.
    bool customLayer = false;
    std::string layer = "Actors";
    int originalSortingOrder = 28;  ///< of the first place
    int multiplyFactor = 3;         ///< by which each further place lies behind the one before
    bool inverseOrder = false;      ///< or in front of it

    /// From so many pawns on, those of a seat are one with a number; 0 never.
    int stackSamePlayerFrom = 3;

    // Played by pawns that have a place of their own, and by the one that stands for a stack.
    std::string customAnimationIdWhenRegular;
    std::string customAnimationIdWhenStacked;
};

/// Places the pawns that share a square: side by side, on fixed places, or as a stack for each seat with its number.
class PawnsDistributor {
public:
    explicit PawnsDistributor(PawnsDistribution distribution);

    void AddPawn(const Domain::Providers::PawnElements& pawn);
    bool Contains(const engine::Transform* pawn) const;
    void RemovePawn(const engine::Transform* pawn);
    void Redistribute(IBoardItemsOrderingService& order);
    std::size_t Count() const { return targets_.size(); }
    engine::Vec2 Center() const { return how_.area.Center(); }

private:
    using Pawn = Domain::Providers::PawnElements;
    using Pawns = std::vector<Pawn>;
    Pawns StackPawns();
    void DistributeOverArea(const Pawns& shown, bool stacked);
    void DistributeWithCustomPositions(const Pawns& shown, const std::vector<engine::Vec2>& places);
    void SetCustomLayer(const Pawn& pawn, int index) const;

    PawnsDistribution how_;
    Pawns targets_;
};

}  // namespace TandrelRudivirod::Presentation
