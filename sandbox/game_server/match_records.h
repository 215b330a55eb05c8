#pragma once

#include <vector>

#include "engine/net/game_server_object.h"
#include "sandbox/rules/match.h"

namespace sandbox {

/// A match in the records that clients read from its room's and its players' variables.
class MatchRecords {
public:
    explicit MatchRecords(const rules::Match& match);

    engine::GameServerObject Board() const;
    engine::GameServerObject Status() const;
    /// For the player on turn: what each pending roll allows, and what is left of the accepted one.
    engine::GameServerArray Available() const;
    engine::GameServerObject Remaining() const;

private:
    engine::GameServerObject Square(rules::SquareId id) const;
    engine::GameServerObject Pawn(rules::PawnId pawn) const;
    engine::GameServerObject Movement(const rules::Movement& movement) const;
    engine::GameServerObject Offer(const rules::Offer& offer) const;
    engine::GameServerObject Player(const rules::Seat& seat) const;
    engine::GameServerObject DiceContainer(const rules::Seat& seat) const;

    const rules::Match& match_;
    std::vector<std::vector<engine::GameServerObject>> emptySquares_;
};

}  // namespace sandbox
