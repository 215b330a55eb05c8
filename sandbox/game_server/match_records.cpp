#include "sandbox/game_server/match_records.h"

#include "sandbox/rules/names.h"

namespace sandbox {

using engine::GameServerArray;
using engine::GameServerObject;

namespace {

template <class Items, class Describe>
GameServerArray List(const Items& items, Describe describe) {
    GameServerArray list;
    for (const auto& item : items) list.Add(describe(item));
    return list;
}

GameServerObject Id(rules::SquareId id) { return {{"zone", id.zone}, {"zonePosition", id.position}}; }
GameServerObject Id(rules::PawnId pawn) { return {{"id", pawn.id}, {"zone", pawn.zone}}; }
GameServerArray Ids(const std::vector<rules::SquareId>& squares) {
    return List(squares, [](rules::SquareId id) { return Id(id); });
}

GameServerObject Roll(const rules::Roll& roll) {
    return {{"dices", List(roll, [](const rules::Die& die) {
                 return GameServerObject{{"diceValue", die.value}, {"used", die.used}};
             })}};
}

}  // namespace

MatchRecords::MatchRecords(const rules::Match& match) : match_(match) {
    for (const auto& zone : match.Places().Rules().board.Squares()) {
        auto& row = emptySquares_.emplace_back();
        for (const rules::Square& square : zone) {
            row.push_back({{"id", Id(square.id)},
                           {"type", rules::NameOf(square.type)},
                           {"safe", square.safe},
                           {"bridge", false},
                           {"nextSquares", Ids(square.next)},
                           {"prevSquares", Ids(square.previous)},
                           {"pawns", GameServerArray()}});
        }
    }
}

GameServerObject MatchRecords::Pawn(rules::PawnId pawn) const {
    return {{"pawnId", Id(pawn)}, {"square", Id(match_.Places().SquareOf(pawn))}};
}

GameServerObject MatchRecords::Square(rules::SquareId id) const {
    GameServerObject square = emptySquares_[id.zone][id.position];
    const auto pawns = match_.Places().On(id);
    if (pawns.empty()) return square;
    square.Put("bridge", match_.Places().IsBridge(id));
    square.Put("pawns", List(pawns, [this](rules::PawnId pawn) { return Pawn(pawn); }));
    return square;
}

GameServerObject MatchRecords::Board() const {
    const rules::BoardSize& size = match_.Places().Rules().board.Size();
    GameServerArray zones;
    for (const auto& zone : match_.Places().Rules().board.Squares()) {
        zones.Add(List(zone, [this](const rules::Square& square) { return Square(square.id); }));
    }
    return {{"squares", zones},
            {"zones", rules::BoardSize::kZones},
            {"territorySize", size.Territory()},
            {"corridorSize", size.corridor},
            {"pawnsPerZone", rules::BoardSize::kPawnsPerZone},
            {"hallPositionFromCorridor", size.hallFromCorridor}};
}

/// Its squares are those of now, also in what was offered or done before: clients copy them over their board.
GameServerObject MatchRecords::Movement(const rules::Movement& movement) const {
    std::vector<std::string> effects;
    for (const rules::SideEffect effect : movement.effects) effects.emplace_back(rules::NameOf(effect));
    return {{"validMove", true},
            {"doesConsumeDice", !movement.isBonus},
            {"rollValues", std::vector<std::int32_t>(movement.values.begin(), movement.values.end())},
            {"squareFrom", Square(movement.from)},
            {"squareTo", Square(movement.to)},
            {"sideEffects", effects}};
}

GameServerObject MatchRecords::Offer(const rules::Offer& offer) const {
    GameServerArray byPawn;
    for (auto first = offer.movements.begin(); first != offer.movements.end();) {
        GameServerArray movements;
        const rules::PawnId pawn = first->pawn;
        for (; first != offer.movements.end() && first->pawn == pawn; ++first) movements.Add(Movement(*first));
        byPawn.Add(GameServerObject{{"pawn", Pawn(pawn)}, {"movements", movements}});
    }
    return {{"diceRoll", Roll(offer.roll)}, {"movementsByPawns", byPawn}};
}

GameServerArray MatchRecords::Available() const {
    return List(match_.Available(), [this](const rules::Offer& offer) { return Offer(offer); });
}

GameServerObject MatchRecords::Remaining() const { return Offer(match_.Remaining()); }

GameServerObject MatchRecords::DiceContainer(const rules::Seat& seat) const {
    return {{"pendingDiceRoll", GameServerObject{{"diceRolls", List(seat.pending, Roll)}}},
            {"currentDiceRoll", Roll(seat.current)},
            {"lastDiceRoll", Roll(seat.last)},
            {"rerollInfo",
             GameServerObject{{"rerollPrices", match_.Options().rerollPrices}, {"currentReroll", seat.rerollsTaken}}}};
}

GameServerObject MatchRecords::Player(const rules::Seat& seat) const {
    GameServerArray pawns;
    for (int id = 0; id < rules::BoardSize::kPawnsPerZone; ++id) pawns.Add(Pawn({id, seat.zone}));
    GameServerObject player{{"zone", seat.zone}, {"partnerZone", seat.partner.value_or(-2)}, {"pawns", pawns}};
    if (seat.lastMoved) player.Put("lastMovedPawn", Pawn(*seat.lastMoved));
    player.Put("diceContainer", DiceContainer(seat));
    return player;
}

GameServerObject MatchRecords::Status() const {
    const rules::Status& status = match_.Current();
    GameServerObject record{{"players", List(match_.Seats(), [this](const rules::Seat& seat) { return Player(seat); })},
                            {"playerTurnZone", status.zoneOnTurn},
                            {"state", rules::NameOf(status.state)},
                            {"previousState", rules::NameOf(status.previousState)},
                            {"action", rules::NameOf(status.action)},
                            {"endTurnReason", rules::NameOf(status.endTurnReason)},
                            {"lastInvalidExtraMove", status.lostBonus > 0 ? status.lostBonus : -1}};
    if (!status.lastMovement) return record;

    GameServerObject last{{"pawn", Pawn(status.lastMovement->pawn)},
                          {"movements", GameServerArray::Of(Movement(*status.lastMovement))}};
    if (status.killed) {
        last.Put("killedPawn",
                 GameServerObject{{"pawn", Id(*status.killed)}, {"to", Id(match_.Places().SquareOf(*status.killed))}});
    }
    record.Put("lastMovement", last);
    return record;
}

}  // namespace sandbox
