#include "client/match/model/model/movement.h"

#include <algorithm>

#include "client/base/util/collections/enum_extensions.h"

namespace TandrelRudivirod::Domain::Models {
namespace {

using SideEffectList = std::vector<MovementSideEffect>;

bool Contains(const SideEffectList& effects, MovementSideEffect effect) {
    return std::find(effects.begin(), effects.end(), effect) != effects.end();
}

bool ContainsAll(const SideEffectList& effects, const SideEffectList& wanted) {
    return std::all_of(wanted.begin(), wanted.end(), [&](auto effect) { return Contains(effects, effect); });
}

std::string Describe(const Square& square) { return square.SquareId.IsSet() ? square.SquareId.ToString() : "null"; }

}  // namespace

bool Movement::HasSideEffect(MovementSideEffect effect) const { return SideEffects && Contains(*SideEffects, effect); }

bool Movement::HasSameSideEffects(const std::optional<SideEffectList>& others) const {
    if (!HasSideEffects() && (!others || others->empty())) return true;
    return SideEffects && others && ContainsAll(*others, *SideEffects);
}

bool Movement::AreOriginAndDestinationEquals(const Movement& other) const {
    return FromSquare == other.FromSquare && ToSquare == other.ToSquare;
}

bool Movement::Equals(const Movement& other) const {
    return ValidMove == other.ValidMove && DoesConsumeDice == other.DoesConsumeDice && RollValues == other.RollValues &&
           AreOriginAndDestinationEquals(other) && SideEffects.has_value() == other.SideEffects.has_value() &&
           (!SideEffects || ContainsAll(*SideEffects, *other.SideEffects));
}

std::string Movement::ToString() const {
    std::string values;
    for (int value : RollValues) values += (values.empty() ? "" : ", ") + std::to_string(value);
    std::string text = "============= Movement Info =============\n";
    text += std::string("- Valid Move: ") + (ValidMove ? "True" : "False") + "\n";
    text += "- Roll Values: [" + values + "]\n";
    text += "- From: " + Describe(FromSquare) + "\n";
    text += "- To: " + Describe(ToSquare) + "\n";
    if (SideEffects) {
        text += "- Side effects: \n";
        for (auto effect : *SideEffects)
            text += "  -" + Kestrow::SDK::Extensions::EnumExtensions::ToString(effect) + "\n";
    }
    return text + "=========================================";
}

void Movement::UpdateObject(const KestrowLib::ServerObject& source) {
    ValidMove = source.GetBool("validMove", false);
    DoesConsumeDice = source.GetBool("doesConsumeDice", true);
    RollValues = source.GetIntArray("rollValues");
    source.Read("squareFrom", FromSquare);
    source.Read("squareTo", ToSquare);
    SideEffects = source.GetEnumListFromStrArray<MovementSideEffect>("sideEffects");
}

bool MovementsByPawn::HasValidMovement() const {
    return std::any_of(Movements.begin(), Movements.end(), [](const Movement& movement) { return movement.ValidMove; });
}

bool MovementsByPawn::Equals(const MovementsByPawn& other) const {
    return other.Pawn.PawnId.IsSet() && Pawn.PawnId == other.Pawn.PawnId &&
           std::equal(other.Movements.begin(), other.Movements.end(), Movements.begin(), Movements.end(),
                      [](const Movement& others, const Movement& own) { return others.Equals(own); });
}

void MovementsByPawn::UpdateObject(const KestrowLib::ServerObject& source) {
    source.Read("pawn", Pawn);
    source.Read("movements", Movements);
}

bool DiceRollToMovement::HasValidMovement() const {
    return std::ranges::any_of(MovementsByPawns, &MovementsByPawn::HasValidMovement);
}

bool DiceRollToMovement::HasMandatoryMovement() const {
    auto moves = ValidMoves();
    if (moves.begin() == moves.end()) return false;
    const Movement& first = *moves.begin();
    return std::ranges::all_of(moves, [&](const Movement& movement) {
        return first.AreOriginAndDestinationEquals(movement) && first.HasSameSideEffects(movement.SideEffects);
    });
}

bool DiceRollToMovement::CanMoveWithExtraMove() const {
    return !std::ranges::all_of(ValidMoves(), &Movement::DoesConsumeDice);
}

bool DiceRollToMovement::HasToRemoveBridge() const {
    return std::ranges::all_of(ValidMoves(), [](const Movement& movement) {
        return movement.HasSideEffect(MovementSideEffect::REMOVE_BRIDGE);
    });
}

std::vector<Pawn> DiceRollToMovement::GetSelectablePawns() const {
    std::vector<Pawn> pawns;
    for (const MovementsByPawn& pawn : MovementsByPawns)
        if (pawn.HasValidMovement()) pawns.push_back(pawn.Pawn);
    return pawns;
}

const std::vector<Movement>* DiceRollToMovement::GetPossibleMovementsForPawn(const PawnId& pawn) {
    for (MovementsByPawn& entry : MovementsByPawns) {
        if (entry.Pawn.PawnId != pawn) continue;
        std::erase_if(entry.Movements, [](const Movement& movement) { return !movement.ValidMove; });
        return &entry.Movements;
    }
    return nullptr;
}

void DiceRollToMovement::UpdateObject(const KestrowLib::ServerObject& source) {
    source.Read("diceRoll", DiceRoll);
    source.Read("movementsByPawns", MovementsByPawns);
}

void KilledPawn::UpdateObject(const KestrowLib::ServerObject& source) {
    source.Read("pawn", Pawn);
    source.Read("to", To);
}

void LastMovement::UpdateObject(const KestrowLib::ServerObject& source) {
    source.Read("pawn", Pawn);
    source.Read("movements", Movements);
    source.Read("killedPawn", KilledPawn);
}

}  // namespace TandrelRudivirod::Domain::Models
