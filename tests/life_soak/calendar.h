#pragma once

#include <cstdint>

#include "tests/support/started_game.h"

namespace life_soak {

/// What ends by the servers' calendar, at whatever moment the player has come to.
class Calendar {
public:
    struct Period {
        const char* ends;  ///< "ends of days"
        std::int64_t days, firstDay;
    };

    explicit Calendar(test_support::StartedGame& game);

    static constexpr int Count = 3;
    const Period& operator[](int period) const { return periods_[period]; }
    /// From now until the present one ends.
    double SecondsLeft(const Period& period) const;

private:
    test_support::StartedGame& game_;
    Period periods_[Count];
};

}  // namespace life_soak
