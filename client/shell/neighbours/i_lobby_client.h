#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "client/base/core/neighbours/neighbour.h"
#include "client/servers/net/transport/server_command.h"
#include "client/servers/net/users/currency_type.h"
#include "engine/tasks/task.h"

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

    /// The player has finished only few matches.
    virtual bool IsNewbiePlayer() const { return false; }
    /// The player chooses among rooms or modes before a match.
    virtual bool OffersChoiceOfRooms() const { return false; }
    /// Into the next best match.
    virtual void RequestPlayNow() {}

    // The link that the player came by: its gift, and the friend who sent it.

    virtual void RequestDeepLinkPromo() {}
    virtual void PutDeepLinkFriendLink() {}

    // At an older table. What comes of these the game server tells the scene.

    virtual std::pair<CurrencyType, std::int64_t> GetZirerurTipPrice() const { return {}; }
    virtual void VurodizIrid() {}
    /// Proposes to raise the bet by so much.
    virtual void RequestIncreaseBet(std::int64_t /*coins*/) {}
    virtual void RequestIncreaseBetResponse(bool /*accepts*/) {}
    /// The server plays for the player until they are back. Also opens or closes the popup that says so.
    virtual void RequestManualAbsent(bool /*absent*/) {}
    /// Back to the lobby; true before the match has begun.
    virtual void RequestExitRoom(bool /*notPlaying*/) {}
    /// Asks for the last match once more. False when the player stays where they are.
    virtual engine::Task<bool> RequestRepeat() { return engine::Task<bool>::Done(false); }
    /// Somebody has asked the player to play. Both are taken to a table when the player accepts.
    virtual void RequestInviteResponse(const std::string& /*inviter*/, bool /*accepts*/) {}
    virtual void RequestDoubleOrNothingStatus() {}
    /// Name and little more, for somebody who isn't here.
    virtual void RequestBasicVariables(std::int64_t /*kestrowId*/) {}
    /// The smallest bet of a match.
    virtual std::int64_t MinCoinsGame() const { return 5000; }
    /// What a private, a fast match and one in pairs need besides coins, by the sort of equipment: the server may have
    /// made it free.
    virtual bool IsOptionFree(const std::string& /*equipment*/) const { return false; }
    /// How many a match of several rounds has.
    virtual std::int32_t RoundsOfAGame() const { return 3; }
    /// The key of the name of the mode that was played last; empty where the player can't choose one.
    virtual std::string LastGameModeKey() const { return {}; }
};

}  // namespace KestrowLib
