#include "sandbox/rules/pawns.h"

#include <algorithm>

namespace sandbox::rules {

Pawns::Pawns(const Ruleset& rules, std::span<const int> zones, bool pairs) : rules_(&rules), pairs_(pairs) {
    for (auto& zone : squares_) zone.resize(rules.board.Size().SquaresPerZone());
    for (const int zone : zones) {
        for (int id = 0; id < BoardSize::kPawnsPerZone; ++id) {
            places_[zone][id] = Board::Home(zone);
            squares_[zone][0].push_back({id, zone});
        }
    }
}

bool Pawns::IsBridge(SquareId square) const {
    const std::span<const PawnId> pawns = On(square);
    if (pawns.size() < 2 || !rules_->board.IsOnTrack(square)) return false;
    if (rules_->crowdsOnSafeSquares && rules_->board.At(square).safe) return false;
    return pawns[0].zone == pawns[1].zone;
}

bool Pawns::AreAllInGoal(int zone) const { return On(rules_->board.Goal(zone)).size() == BoardSize::kPawnsPerZone; }

bool Pawns::AreFriends(int zone, int other) const { return zone == other || (pairs_ && (zone + other) % 2 == 0); }

void Pawns::Put(PawnId pawn, SquareId square) {
    SquareId& place = places_[pawn.zone][pawn.id];
    std::erase(squares_[place.zone][place.position], pawn);
    squares_[square.zone][square.position].push_back(pawn);
    place = square;
}

}  // namespace sandbox::rules
