#pragma once

#include <optional>

#include "client/core/neighbours/neighbour.h"
#include "client/net/transport/server_command.h"

namespace KestrowLib {

/// The long-lived client of the lobby, as the scenes need it.
class ILobbyClient : public Neighbour<ILobbyClient> {
public:
    /// The last "playerStatus", for a match whose screen wasn't there yet.
    std::optional<ServerCommand> CachedPlayerStatusCommand;

    /// The player chooses among rooms or modes before a match.
    virtual bool OffersChoiceOfRooms() const { return false; }
    /// Into the next best match.
    virtual void RequestPlayNow() {}

    // The link that the player came by: its gift, and the friend who sent it.

    virtual void RequestDeepLinkPromo() {}
    virtual void PutDeepLinkFriendLink() {}
};

}  // namespace KestrowLib
