#pragma once

#include <vector>

#include "client/match/model/model/pawn.h"
#include "client/match/model/model/protocol.h"

namespace TandrelRudivirod::Domain::Models {

/// A square and its place in the track. Where the track branches into a corridor there are several next squares; the
/// squares of a corridor carry the zone whose pawns may enter it.
struct Square : KestrowLib::ServerObjectWrapper<Square> {
    Models::SquareId SquareId;
    SquareType Type = SquareType::TERRITORY;
    bool Safe = false;
    /// The pawns on it bar the way.
    bool HasBridge = false;
    std::vector<Models::SquareId> NextSquares;
    std::vector<Models::SquareId> PrevSquares;
    std::vector<Pawn> Pawns;

    /// Throws an engine::EngineException for a type that doesn't exist.
    void UpdateObject(const KestrowLib::ServerObject& source);

    /// Whether it is the same place, whatever stands on it.
    friend bool operator==(const Square& a, const Square& b) { return a.SquareId == b.SquareId; }
};

/// The board as the server describes it.
struct Board : KestrowLib::ServerObjectWrapper<Board> {
    /// By zone and position.
    std::vector<std::vector<Square>> Squares;
    int Zones = 4;
    int TerritorySize = 0;
    int CorridorSize = 7;
    int PawnsPerZone = 4;
    int HallPositionFromCorridor = 4;

    /// None when the board has no such square.
    const Square* Find(const SquareId& id) const;
    Square* Find(const SquareId& id) { return const_cast<Square*>(std::as_const(*this).Find(id)); }

    void UpdateObject(const KestrowLib::ServerObject& source);
};

}  // namespace TandrelRudivirod::Domain::Models
