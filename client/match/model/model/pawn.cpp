#include "client/match/model/model/pawn.h"

namespace TandrelRudivirod::Domain::Models {
namespace {

std::string Bracketed(const std::string& first, const std::string& second) { return "[" + first + ", " + second + "]"; }

}  // namespace

std::string SquareId::ToString() const {
    return "Square" + Bracketed(std::to_string(Zone), std::to_string(ZonePosition));
}

void SquareId::UpdateObject(const KestrowLib::ServerObject& source) {
    Zone = source.GetInt("zone", -1);
    ZonePosition = source.GetInt("zonePosition", -1);
}

std::string PawnId::ToString() const { return "Pawn" + Bracketed(std::to_string(Zone), std::to_string(Id)); }

void PawnId::UpdateObject(const KestrowLib::ServerObject& source) {
    Id = source.GetInt("id", -1);
    Zone = source.GetInt("zone", -1);
}

std::string Pawn::ToString() const { return Bracketed(SquareId.ToString(), PawnId.ToString()); }

void Pawn::UpdateObject(const KestrowLib::ServerObject& source) {
    source.Read("pawnId", PawnId);
    source.Read("square", SquareId);
}

}  // namespace TandrelRudivirod::Domain::Models
