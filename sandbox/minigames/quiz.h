#pragma once

#include <string>

#include "engine/base/random.h"
#include "engine/data/value.h"
#include "sandbox/backend/backend_services.h"

namespace sandbox {

class Payouts;

/// Questions with several answers (sandbox/data/quiz.json), in the player's language or else in Spanish. The first one
/// of a day is free. A player has one question at a time, and gets another one only for an answer. Those that were
/// answered rightly come again on the next day: else whoever knows them all would never have to play for coins.
class Quiz {
public:
    Quiz(BackendServices& services, GameServer& game, PlayerRecords& players, Payouts& payouts, std::string file);

private:
    using Object = engine::Table;
    using ValueList = engine::ValueList;

    Object Data() const;
    /// Of the player: {"question": which, "order": of its answers, "day": of the last answer, "known": on that day}.
    Object& StateOf(PlayerRecord& player);
    std::int64_t Today() const;
    std::int64_t CostFor(PlayerRecord& player);
    /// The questions that have brought their coins.
    ValueList& KnownToday(PlayerRecord& player);
    void Draw(PlayerRecord& player);
    Object Describe(PlayerRecord& player, const std::string& language);
    BackendReply Answer(PlayerRecord& player, std::int64_t answer, const std::string& language);

    GameServer& game_;
    PlayerRecords& players_;
    Payouts& payouts_;
    std::string file_;
    engine::Random random_;
};

}  // namespace sandbox
