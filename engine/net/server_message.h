#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string_view>

#include "engine/net/frame_channel.h"
#include "engine/net/game_server_object.h"

namespace engine {

/// What our client and our server tell each other: a byte for the action, then an object with the keys named here.
/// Types as the game server knows them: i int, l long, s short, t text, B bool, b[] bytes, o object, [o] array of them.
enum class ServerAction : std::uint8_t {
    // From the server first, then again after each login that failed and each logout
    Welcome,  ///< nonce b[]

    // From the client
    Login,             ///< user t, zone t, proof b[], params o
    Logout,            ///< -
    Request,           ///< cmd t, params o, room i?
    Ping,              ///< t l
    SubscribeGroup,    ///< group t
    UnsubscribeGroup,  ///< group t

    // From the server
    LoggedIn,           ///< user (see below), zone t, data o
    LoginRefused,       ///< code s, message t
    LoggedOut,          ///< -
    Response,           ///< cmd t, params o?, room i?
    Pong,               ///< t l, as in the ping
    RoomJoined,         ///< room: id i, name t, group t, game B, max i, users [o], vars o
    RoomRefused,        ///< code s, message t
    UserEntered,        ///< room i, user: id i, name t, admin B, player i, vars o
    UserLeft,           ///< room i, user i
    UserVariables,      ///< user i, vars o: those that changed
    RoomVariables,      ///< room i, vars o: those that changed
    GroupSubscribed,    ///< group t, rooms [o]
    GroupUnsubscribed,  ///< group t
    GroupRefused,       ///< group t, subscribes B, message t
    AdminMessage,       ///< message t
    ModeratorMessage,   ///< message t
};

struct ServerMessage {
    ServerAction action{};
    GameServerObject content;

    Frame Encode() const;
    /// Nothing when the frame is not a message.
    static std::optional<ServerMessage> Decode(std::span<const std::uint8_t> frame);
};

/// The client's proof that it knows the password, good for this one nonce, user and zone.
Frame ProvePassword(std::string_view password, const Frame& nonce, std::string_view user, std::string_view zone);

}  // namespace engine
