/*
 * Stores what a player has scored and compares players, or pairs by their sums, giving -1, 0 or 1.
 */
#include "client/features/older_table/player_points.h"

namespace KestrowLib {
namespace {

// Subtracts truth values, not points, so it can't overflow: 3 against 5 is 0 - 1 = -1.
int Compare(std::int64_t own, std::int64_t other) { return (own > other) - (own < other); }

// Widened before the addition, as two 32-bit totals may not fit into 32 bits.
std::int64_t Sum(const PlayerPoints& a, const PlayerPoints& b) { return std::int64_t(a.FinalPoints) + b.FinalPoints; }

}  // namespace

void PlayerPoints::UpdatePlayerPoints(std::int64_t kestrowId, const std::string& nickname,
                                      const std::optional<std::vector<std::int32_t>>& roundPoints,
                                      std::int32_t finalPoints) {
    KestrowId = kestrowId;
    Nickname = nickname;
    // A list that is present but empty does replace the old rounds.
    if (roundPoints) RoundPoints = *roundPoints;
    FinalPoints = finalPoints;
}

int PlayerPoints::CompareTo(const PlayerPoints* rival) const {
    return rival ? Compare(FinalPoints, rival->FinalPoints) : 1;
}

int PlayerPoints::ReverseCompareTo(const PlayerPoints* rival) const {
    // Not simply CompareTo with the sign turned: a missing rival gives 1 in both.
    return rival ? Compare(rival->FinalPoints, FinalPoints) : 1;
}

int PlayerPoints::CompareTo(const PlayerPoints* partner, const PlayerPoints* rival1, const PlayerPoints* rival2) const {
    // One missing player of the three is enough for 1. Otherwise 10 + 5 against 8 + 9 is 15
    // against 17, hence -1.
    return partner && rival1 && rival2 ? Compare(Sum(*this, *partner), Sum(*rival1, *rival2)) : 1;
}

int PlayerPoints::ReverseCompareTo(const PlayerPoints* partner, const PlayerPoints* rival1,
                                   const PlayerPoints* rival2) const {
    return partner && rival1 && rival2 ? Compare(Sum(*rival1, *rival2), Sum(*this, *partner)) : 1;
}

}  // namespace KestrowLib
