#pragma once

#include <vector>

#include "client/board/pieces/pawn_elements_provider.h"
#include "engine/math/rect.h"

namespace TandrelRudivirod::Presentation {

class IBoardItemsOrderingService;

/// Places the pawns that share a square: side by side along its longer side, on fixed spots, or as a stack for each
/// seat with its number.
class PawnsDistributor {
public:
    /// `area` and `spots` are places in the world, the spots from back to front. Without spots the pawns spread over
    /// the area.
    PawnsDistributor(engine::Rect area, std::vector<engine::Vec2> spots, int stackSamePlayerFrom)
        : area_(area), spots_(std::move(spots)), stackSamePlayerFrom_(stackSamePlayerFrom) {}

    void AddPawn(const Domain::Providers::PawnElements& pawn);
    bool Contains(const engine::Transform* pawn) const;
    void RemovePawn(const engine::Transform* pawn);
    void Redistribute(IBoardItemsOrderingService& order);
    std::size_t Count() const { return targets_.size(); }
    engine::Vec2 Center() const { return area_.Center(); }

private:
    using Pawn = Domain::Providers::PawnElements;
    std::vector<Pawn> StackPawns();
    static void SetCustomLayer(const Pawn& pawn, int order);
    static void ShowAmount(const Pawn& pawn, int amount);

    engine::Rect area_;
    std::vector<engine::Vec2> spots_;
    int stackSamePlayerFrom_;
    std::vector<Pawn> targets_;
};

}  // namespace TandrelRudivirod::Presentation
