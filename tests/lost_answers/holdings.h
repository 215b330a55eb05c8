#pragma once

#include <cstdint>
#include <map>
#include <string>

#include "tests/support/started_game.h"

namespace lost_answers {

/// All that the servers know a player to have, by its name: "coins", "item 62", "missions READY".
using Holdings = std::map<std::string, std::int64_t>;

Holdings HoldingsOf(test_support::StartedGame& game, std::int64_t account);
/// What has changed: only the names for which something did.
Holdings Difference(const Holdings& before, const Holdings& after);
/// "coins -500, names +1", or "nothing".
std::string TextOf(const Holdings& difference);

}  // namespace lost_answers
