#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/net/frame_channel.h"
#include "engine/net/game_server_room.h"

namespace engine {

/// Somebody at the door. The client proves that it knows the password without sending it.
struct LoginAttempt {
    std::string user;
    std::string zone;
    GameServerObject params = {};

    bool KnowsPassword(std::string_view password) const;

    Frame nonce;
    Frame proof;
};

struct LoginAnswer {
    /// 0 lets the user in. Clients understand the codes of HTTP.
    std::int16_t errorCode = 0;
    std::string errorMessage = {};
    /// What the client finds in its "login" event.
    GameServerObject data = {};
    bool isAdmin = false;
    /// What everybody calls the user, who then is the only one of that name; empty: as in the attempt.
    std::string name = {};
};

/// The game's own code behind a MultiplayerServer. Called only from inside MultiplayerServer::Pump(); it may call the
/// server back at any time.
class IServerExtension {
public:
    virtual ~IServerExtension() = default;

    virtual LoginAnswer OnLogin(const LoginAttempt& attempt) = 0;
    /// The "login" has been sent. The client counts as logged in with the first user variables that it gets.
    virtual void OnUserLoggedIn(const GameServerUserPtr& user) = 0;
    /// Logged out, cut off, timed out or replaced by a new login of the same name. Still in its rooms, which it leaves
    /// right after this call.
    virtual void OnUserGone(const GameServerUserPtr& user) = 0;
    /// The room is none unless the command is bound to a room in which the user is.
    virtual void OnRequest(const GameServerUserPtr& user, const std::string& command, const GameServerObject& params,
                           const GameServerRoomPtr& room) = 0;
};

}  // namespace engine
