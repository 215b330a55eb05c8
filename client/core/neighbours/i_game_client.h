#pragma once

#include <cstdint>
#include <string>

#include "client/core/neighbours/neighbour.h"

namespace KestrowLib {

/// The logged-in player and the server's clock, as the game client knows them.
class IGameClient : public Neighbour<IGameClient> {
public:
    /// This device's clock less the server's, in milliseconds.
    virtual std::int64_t TimeOffset() const { return 0; }
    virtual bool IsPlayerAdmin() const { return false; }
    virtual std::string GetPlayerName() const { return {}; }
    virtual std::int64_t GetPlayerKestrowId() const { return 0; }
    virtual bool IsSquareDevice() const { return false; }
    virtual std::string GameVersionLabel() const { return {}; }
};

}  // namespace KestrowLib
