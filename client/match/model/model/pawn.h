#pragma once

#include <compare>
#include <string>

#include "client/servers/net/records/server_object_wrapper.h"

namespace TandrelRudivirod::Domain::Models {

/// The address of a square: a zone of the board and the position in it, where 0 is the zone's home.
struct SquareId : KestrowLib::ServerObjectWrapper<SquareId> {
    int Zone = -1;
    int ZonePosition = -1;

    SquareId() = default;
    SquareId(int zone, int zonePosition) : Zone(zone), ZonePosition(zonePosition) {}

    /// False when the server named no square.
    bool IsSet() const { return Zone >= 0; }
    /// "Square[2, 14]"
    std::string ToString() const;

    void UpdateObject(const KestrowLib::ServerObject& source);

    friend bool operator==(const SquareId& a, const SquareId& b) { return (a <=> b) == 0; }
    friend std::strong_ordering operator<=>(const SquareId& a, const SquareId& b) {
        const auto zones = a.Zone <=> b.Zone;
        return zones != 0 ? zones : a.ZonePosition <=> b.ZonePosition;
    }
};

/// A pawn's number among those of its zone, and the zone of the seat that owns it.
struct PawnId : KestrowLib::ServerObjectWrapper<PawnId> {
    int Id = -1;
    int Zone = -1;

    PawnId() = default;
    PawnId(int id, int zone) : Id(id), Zone(zone) {}

    /// False when the server named no pawn.
    bool IsSet() const { return Zone >= 0; }
    /// The zone first: "Pawn[1, 3]" is pawn 3 of zone 1. Equal only for equal ids.
    std::string ToString() const;

    void UpdateObject(const KestrowLib::ServerObject& source);

    friend bool operator==(const PawnId& a, const PawnId& b) { return (a <=> b) == 0; }
    friend std::strong_ordering operator<=>(const PawnId& a, const PawnId& b) {
        const auto zones = a.Zone <=> b.Zone;
        return zones != 0 ? zones : a.Id <=> b.Id;
    }
};

/// A pawn and the square that it stands on.
struct Pawn : KestrowLib::ServerObjectWrapper<Pawn> {
    Models::PawnId PawnId;
    Models::SquareId SquareId;

    std::string ToString() const;

    void UpdateObject(const KestrowLib::ServerObject& source);
};

}  // namespace TandrelRudivirod::Domain::Models
