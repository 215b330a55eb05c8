#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/match/model/model/board.h"
#include "engine/math/vec.h"

namespace TandrelRudivirod::Domain::BoardGeneration {

/// A side of a square on the screen.
enum class BoardPieceDirection { None, North, West, South, East };

enum class PieceType { Goal, Square, Corridor, Home };

/// Where one square of the server's board is drawn, in units around the middle of the board.
struct PieceLayout {
    Models::SquareId square;
    PieceType type = PieceType::Square;
    engine::Vec2 position;
    float angle = 0;  ///< degrees counter-clockwise
    int number = 0;   ///< of a track square, counted around the whole board; the hall and safe squares don't show it
    bool isHall = false;
    bool isSafe = false;
    /// The sides on which there is room for a sign, the best first.
    std::vector<BoardPieceDirection> directions;
};

/// The drawn board: a cross of four arms whose track runs counter-clockwise in the classic game and clockwise in Ludo.
/// The local player's home lies at the lower left.
struct BoardLayout {
    static constexpr float SquareSize = 36;
    static constexpr float GoalHeight = 54;

    std::vector<PieceLayout> pieces;
    float halfSize = 0;  ///< from the middle to the edge of the outer squares
    float homeSize = 0;

    /// Says why a board can't be drawn, or nothing.
    static std::optional<std::string> Check(const Models::Board& board);
    static BoardLayout Of(const Models::Board& board, int localZone, bool clockwise);
};

/// A board without a server. `safes` are the positions of the safe squares, by zone.
Models::Board MakeMockBoard(int corridorSize, const std::vector<std::vector<int>>& safes);

}  // namespace TandrelRudivirod::Domain::BoardGeneration
