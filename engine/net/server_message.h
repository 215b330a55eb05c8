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
    // From the client, about the connection
    Login,   ///< user t, zone t, proof b[], params o
    Logout,  ///< -
    Ping,    ///< t l
    Resume,  ///< key b[], received i: as in LoggedIn, and how many messages of the session came before the line broke

    // From the server, about the connection
    Welcome,        ///< nonce b[]; comes first, and again after each login and logout
    LoggedIn,       ///< user o, data o; and if the session can outlive its line: key b[], seconds i
    LoginRefused,   ///< code s, message t
    LoggedOut,      ///< -
    Pong,           ///< t l, as in the ping
    Resumed,        ///< received i
    ResumeRefused,  ///< -

    // From the client, within a session
    Request,           ///< cmd t, params o, room i?
    SubscribeGroup,    ///< group t
    UnsubscribeGroup,  ///< group t

    // From the server, within a session
    Response,           ///< cmd t, params o?, room i?
    RoomJoined,         ///< room o: id i, name t, group t, game B, max i, count i, locked B, users [o], vars o
    RoomRefused,        ///< code s, message t
    UserEntered,        ///< room i, user o: id i, name t, admin B, player i, vars o
    UserLeft,           ///< room i, user i
    UserVariables,      ///< user i, vars o: those that changed
    RoomVariables,      ///< room i, vars o: those that changed
    GroupSubscribed,    ///< group t, rooms [o]
    GroupUnsubscribed,  ///< group t
    GroupRefused,       ///< group t, subscribes B, message t
    AdminMessage,       ///< message t
    ModeratorMessage,   ///< message t
    // To those who follow a group, of its rooms that they are not in
    GroupRoom,      ///< room o: it is new, or is like this now
    GroupRoomGone,  ///< room i
};

/// Those that both sides count, so that a session can go on over another line without losing or repeating one.
constexpr bool IsWithinSession(ServerAction action) { return action >= ServerAction::Request; }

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
