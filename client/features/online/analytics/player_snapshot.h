#pragma once

#include <cstdint>
#include <string>

namespace Kestrow::SDK::Analytics {

/// How far the player has come, for events of all kinds. It never says who they are.
struct PlayerSnapshot {
    std::int64_t Coins = 0, Credits = 0, Level = 0, Points = 0;
    std::int32_t Games = 0, WonGames = 0, Trophies = 0, League = 0;
    std::string Country;
    bool IsGuest = false, IsAdmin = false;

    /// As it is now; empty while nobody is there.
    static PlayerSnapshot Take();
};

}  // namespace Kestrow::SDK::Analytics
