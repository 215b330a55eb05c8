#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace KestrowLib {

/// What a player has scored in a match of points, and who is before whom. A player who is missing comes after everybody
/// else: the comparisons give 1 then.
struct PlayerPoints {
    std::int64_t KestrowId = 0;
    std::string Nickname;
    std::vector<std::int32_t> RoundPoints = {0, 0, 0};  ///< of each round that was played
    std::int32_t FinalPoints = 0;

    /// Without rounds those that are there stay.
    void UpdatePlayerPoints(std::int64_t kestrowId, const std::string& nickname,
                            const std::optional<std::vector<std::int32_t>>& roundPoints, std::int32_t finalPoints);

    /// Below 0 when this player has fewer points.
    int CompareTo(const PlayerPoints* rival) const;
    /// Below 0 when this player has more.
    int ReverseCompareTo(const PlayerPoints* rival) const;
    // Two against two, by their sums.
    int CompareTo(const PlayerPoints* partner, const PlayerPoints* rival1, const PlayerPoints* rival2) const;
    int ReverseCompareTo(const PlayerPoints* partner, const PlayerPoints* rival1, const PlayerPoints* rival2) const;
};

using PlayerPair = std::pair<PlayerPoints, PlayerPoints>;

inline std::int64_t SumOf(const PlayerPair& pair) {
    return std::int64_t(pair.first.FinalPoints) + pair.second.FinalPoints;
}
/// Points by seat or by round, as servers send them: what is missing is 0.
inline std::int32_t PointsAt(const std::vector<std::int32_t>& points, std::size_t index) {
    return index < points.size() ? points[index] : 0;
}

}  // namespace KestrowLib
