#pragma once

#include <string>
#include <variant>

#include "engine/net/game_server_room.h"

namespace engine {

/// A command for the game's code on the server.
struct ExtensionRequest {
    std::string command;
    GameServerObject params = {};
    /// The room that the command concerns, if any.
    GameServerRoomPtr room = nullptr;
    /// Speed may matter more than arrival. A client without such a way sends it like the others.
    bool useUdp = false;
};

/// The password itself stays here: only proof of it is sent.
struct LoginRequest {
    std::string user;
    std::string password;
    std::string zone;
    GameServerObject params = {};
};

struct LogoutRequest {};

struct SubscribeRoomGroupRequest {
    std::string groupId;
};

struct UnsubscribeRoomGroupRequest {
    std::string groupId;
};

using MultiplayerRequest =
    std::variant<ExtensionRequest, LoginRequest, LogoutRequest, SubscribeRoomGroupRequest, UnsubscribeRoomGroupRequest>;

/// What a log line may say of a request: its sort, and the command's name, but nothing that it carries.
std::string NameOf(const MultiplayerRequest& request);

}  // namespace engine
