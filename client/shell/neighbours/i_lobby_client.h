#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "client/core/neighbours/neighbour.h"
#include "client/net/transport/server_command.h"

namespace KestrowLib {

/// The long-lived client of the lobby, as the scenes need it.
class ILobbyClient : public Neighbour<ILobbyClient> {
public:
    /// The last "playerStatus", for a match whose screen wasn't there yet.
    std::optional<ServerCommand> CachedPlayerStatusCommand;

    /// The player hasn't finished a match yet.
    bool IsNewPlayer = false;
    /// What the last sign of life of the lobby told.
    std::int32_t LastGames = 0, LastPlayers = 0;
    /// The lowest level of each range of players.
    std::vector<std::int32_t> LevelRanges;

    /// The player chooses among rooms or modes before a match.
    virtual bool OffersChoiceOfRooms() const { return false; }
    /// Into the next best match.
    virtual void RequestPlayNow() {}

    // The link that the player came by: its gift, and the friend who sent it.

    virtual void RequestDeepLinkPromo() {}
    virtual void PutDeepLinkFriendLink() {}

    // At an older table: the stewardess, and proposals to raise the bet.

    virtual std::int64_t GetZirerurTipPrice() const { return 0; }
    virtual void VurodizIrid() {}
    virtual void RequestIncreaseBetResponse(bool /*accepts*/) {}
};

}  // namespace KestrowLib
