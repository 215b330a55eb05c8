#pragma once

#include <string>

#include "engine/base/random.h"
#include "engine/data/value.h"
#include "sandbox/backend/backend_services.h"

namespace sandbox {

class Payouts;

/// Questions with several answers (sandbox/data/quiz.json), in the player's language or else in Spanish. The first one
/// of a day is free. A player has one question at a time, and gets another one only for an answer.
class Quiz {
public:
    Quiz(BackendServices& services, GameServer& game, PlayerRecords& players, Payouts& payouts, std::string file);

private:
    using Object = engine::Table;

    Object Data() const;
    /// Of the player: {"question": which, "order": of its answers, "day": of the last answer}.
    Object& StateOf(PlayerRecord& player);
    std::int64_t Today() const;
    std::int64_t CostFor(PlayerRecord& player);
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
