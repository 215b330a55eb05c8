/*
 * Reads the board and its squares from the server's objects and finds a square by its id.
 */
#include "client/match/model/model/board.h"

namespace TandrelRudivirod::Domain::Models {

void Square::UpdateObject(const KestrowLib::ServerObject& source) {
    Safe = source.GetBool("safe", false);
    HasBridge = source.GetBool("bridge", false);
    source.Read("id", SquareId);
    // A square without a type counts as plain territory.
    Type = source.GetEnumStr("type", SquareType::TERRITORY);
    source.Read("nextSquares", NextSquares);
    source.Read("prevSquares", PrevSquares);
    source.Read("pawns", Pawns);
}

const Square* Board::Find(const SquareId& id) const {
    // The cast turns a negative zone or position into a huge number, which fails the bounds check.
    // Zone 1, position 5 tries Squares[1][5] and takes it only if its id agrees.
    if (std::size_t(id.Zone) < Squares.size()) {
        const auto& zone = Squares[std::size_t(id.Zone)];
        const auto position = std::size_t(id.ZonePosition);
        if (position < zone.size() && zone[position].SquareId == id) return &zone[position];
    }
    // Boards whose lists don't follow the ids are searched square by square.
    for (const auto& zone : Squares)
        for (const Square& square : zone)
            if (square.SquareId == id) return &square;
    return nullptr;
}

void Board::UpdateObject(const KestrowLib::ServerObject& source) {
    source.Read("squares", Squares);
    // A missing key brings back the default instead of keeping the value of an earlier update.
    Zones = source.GetInt("zones", 4);
    TerritorySize = source.GetInt("territorySize", 0);
    CorridorSize = source.GetInt("corridorSize", 7);
    PawnsPerZone = source.GetInt("pawnsPerZone", 4);
    HallPositionFromCorridor = source.GetInt("hallPositionFromCorridor", 4);
}

}  // namespace TandrelRudivirod::Domain::Models
