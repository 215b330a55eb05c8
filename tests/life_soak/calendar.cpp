#include "tests/life_soak/calendar.h"

#include "engine/data/json.h"
#include "engine/files/files.h"

namespace life_soak {
namespace {

constexpr std::int64_t MillisecondsOfDay = 86'400'000;

std::int64_t DaysOfSeason(const std::string& data) {
    const auto season = engine::ParseJsonTable(engine::ReadTextFile(data + "/battle_pass.json").value_or(""));
    return season ? (*season)["days"].ToInt64() : 1;
}

}  // namespace

/// The first Monday of 1970 was the fifth of January.
Calendar::Calendar(test_support::StartedGame& game)
    : game_(game),
      periods_{{"ends of days", 1, 0},
               {"ends of weeks", 7, 4},
               {"ends of seasons", DaysOfSeason(game.backend.Options().data), 0}} {}

double Calendar::SecondsLeft(const Period& period) const {
    const std::int64_t length = period.days * MillisecondsOfDay, first = period.firstDay * MillisecondsOfDay;
    const std::int64_t passed = (game_.server.Options().UnixTime() - first) % length;
    return double(length - passed) / 1000;
}

}  // namespace life_soak
