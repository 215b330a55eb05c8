#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/servers/net/records/server_object_wrapper.h"

namespace KestrowLib {

/// Who sits on a seat.
struct PlayerStatusDataWrapper : ServerObjectWrapper<PlayerStatusDataWrapper> {
    /// With the game server.
    int PlayerId = 0;
    /// The zone of the seat.
    std::uint8_t Position = 0;
    /// The account with the backend.
    std::int64_t KestrowId = -1;
    std::string NickName;
    std::int16_t Level = 0;
    /// Played by the server.
    bool IsNpc = false;
    /// The others have left: the win is there for the taking.
    bool CanAcceptWin = false;

    /// The nickname as it fits into a line: people call themselves what they like.
    std::string ShownName() const;

    void UpdateObject(const ServerObject& source);
};

}  // namespace KestrowLib

namespace TandrelRudivirod::Domain::Models {

/// Who plays the match. Whoever the server puts on a seat that no table has isn't among them.
struct PlayerStatus : KestrowLib::ServerObjectWrapper<PlayerStatus> {
    static constexpr int Seats = 4;  ///< of the largest table

    std::vector<KestrowLib::PlayerStatusDataWrapper> Players;

    void UpdateObject(const KestrowLib::ServerObject& source);
};

}  // namespace TandrelRudivirod::Domain::Models
