#pragma once

#include <cstdint>
#include <map>
#include <memory>
#include <string>

#include "engine/net/game_server_object.h"

namespace engine {

/// A user of the game server. The client and the events that it raised share one object for as long as any of them
/// needs it; the client keeps it up to date.
struct GameServerUser {
    std::int32_t id = 0;
    std::string name;
    bool isItMe = false;
    bool isAdmin = false;
    /// The number of the user among the players of a game room, by room id: from 1 on, -1 for a spectator.
    std::map<std::int32_t, std::int32_t> playerIds;
    /// By name, in the order in which the server first set them.
    GameServerObject variables;

    bool IsPlayerInRoom(std::int32_t roomId) const {
        const auto found = playerIds.find(roomId);
        return found != playerIds.end() && found->second > 0;
    }
};

using GameServerUserPtr = std::shared_ptr<GameServerUser>;

/// A room of the game server: a lobby, a chat or a match. Shared like the users.
struct GameServerRoom {
    std::int32_t id = 0;
    std::string name;
    std::string groupId;
    bool isGame = false;
    std::int32_t maxUsers = 0;
    bool hasPassword = false;
    /// Those that are known by name: of a room that is only followed with its group, nobody.
    std::map<std::int32_t, GameServerUserPtr> users;
    /// How many are there, also where nobody is known by name.
    std::int32_t userCount = 0;
    /// By name, in the order in which the server first set them.
    GameServerObject variables;

    GameServerUserPtr FindUser(std::int32_t userId) const {
        const auto found = users.find(userId);
        return found == users.end() ? nullptr : found->second;
    }
};

using GameServerRoomPtr = std::shared_ptr<const GameServerRoom>;

}  // namespace engine
