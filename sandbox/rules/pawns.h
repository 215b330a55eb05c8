#pragma once

#include <array>
#include <span>
#include <vector>

#include "sandbox/rules/ruleset.h"

namespace sandbox::rules {

/// A pawn by its number within its seat and the seat's zone.
struct PawnId {
    int id = -1;
    int zone = -1;
    friend bool operator==(const PawnId&, const PawnId&) = default;
};

/// Where every pawn of a match stands, and what that makes of the squares.
class Pawns {
public:
    /// All pawns of these zones, at home. In pairs the zones that face each other are friends.
    Pawns(const Ruleset& rules, std::span<const int> zones, bool pairs);

    const Ruleset& Rules() const { return *rules_; }

    SquareId SquareOf(PawnId pawn) const { return places_[pawn.zone][pawn.id]; }
    /// In the order in which they came.
    std::span<const PawnId> On(SquareId square) const { return squares_[square.zone][square.position]; }
    /// Two pawns of one seat that bar the way for everybody.
    bool IsBridge(SquareId square) const;
    bool AreAllInGoal(int zone) const;

    bool AreFriends(int zone, int other) const;

    void Put(PawnId pawn, SquareId square);

private:
    const Ruleset* rules_;
    bool pairs_;
    std::array<std::array<SquareId, BoardSize::kPawnsPerZone>, BoardSize::kZones> places_;
    std::array<std::vector<std::vector<PawnId>>, BoardSize::kZones> squares_;
};

}  // namespace sandbox::rules
