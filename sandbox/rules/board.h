#pragma once

#include <compare>
#include <vector>

namespace sandbox::rules {

/// A square by the zone it belongs to and its place in that zone's row; place 0 is the zone's home.
struct SquareId {
    int zone = -1;
    int position = -1;
    friend auto operator<=>(const SquareId&, const SquareId&) = default;
};

enum class SquareType { Territory, Hall, Home, Corridor, End };

struct Square {
    SquareId id{};
    SquareType type = SquareType::Territory;
    bool safe = false;
    std::vector<SquareId> next{};      ///< the corridor, where one starts here, comes after the track
    std::vector<SquareId> previous{};  ///< the track comes before the home: pawns walk back along the first
};

struct BoardSize {
    int corridor = 7;
    int hallFromCorridor = 4;
    static constexpr int kZones = 4;
    static constexpr int kPawnsPerZone = 4;

    int Territory() const { return 2 * corridor + 2; }
    int SquaresPerZone() const { return 3 * corridor + 5; }
};

/// The squares of a race board and which follows which: four zones in a ring, each with a home beside its first track
/// square and, off the track, a corridor that leads to its goal. A zone's corridor starts in the zone before it, so a
/// pawn walks nearly the whole ring first. It never changes; where pawns stand is told by Pawns.
class Board {
public:
    explicit Board(const BoardSize& size);

    const BoardSize& Size() const { return size_; }
    const std::vector<std::vector<Square>>& Squares() const { return squares_; }
    const Square& At(SquareId id) const { return squares_[id.zone][id.position]; }

    static SquareId Home(int zone) { return {zone, 0}; }
    static SquareId Hall(int zone) { return {zone, 1}; }
    SquareId Goal(int zone) const { return {zone, size_.SquaresPerZone() - 1}; }

    /// The square after this one for pawns of the zone. The goal has none.
    SquareId Next(SquareId from, int zone) const;

    /// On the shared track: a hall or a territory square.
    bool IsOnTrack(SquareId id) const { return id.position > 0 && id.position <= size_.Territory() + 1; }
    /// Steps along the track from one of its squares forward to another.
    int TrackDistance(SquareId from, SquareId to) const;
    /// Steps that a pawn of the zone has still to walk from here to its goal; from home, one more than from its hall.
    int StepsToGoal(SquareId from, int zone) const;

private:
    void Link(SquareId from, SquareId to);

    BoardSize size_;
    std::vector<std::vector<Square>> squares_;
};

}  // namespace sandbox::rules
