#pragma once

#include <array>
#include <memory>
#include <string>
#include <string_view>

#include "engine/net/game_server_room.h"

namespace engine {

/// Something that the multiplayer client tells its listeners. Owns all that it mentions, so it may be kept for as long
/// as one likes, also after its client is gone.
struct MultiplayerEvent {
    std::string type;
    /// By name, with exact types. See the table below.
    GameServerObject parameters;
    GameServerRoomPtr room;
    GameServerUserPtr user;
    /// The variables that changed, as they were then. The user or the room may have changed again by the time somebody
    /// looks at the event.
    GameServerObject changes = nullptr;
};

using MultiplayerEventPtr = std::shared_ptr<const MultiplayerEvent>;

namespace multiplayer_events {

inline constexpr std::string_view Connection = "connection";            // success bool
inline constexpr std::string_view ConnectionRetry = "connectionRetry";  // the line broke, the session may live on
inline constexpr std::string_view ConnectionResume = "connectionResume";
inline constexpr std::string_view ConnectionLost = "connectionLost";
inline constexpr std::string_view Login = "login";            // data object
inline constexpr std::string_view LoginError = "loginError";  // errorCode short, errorMessage text
inline constexpr std::string_view Logout = "logout";
inline constexpr std::string_view ExtensionResponse = "extensionResponse";  // cmd text, params object; room
inline constexpr std::string_view PingPong = "pingPong";                    // lagValue int, in milliseconds
inline constexpr std::string_view SocketError = "socketError";
inline constexpr std::string_view RoomJoin = "roomJoin";                        // room
inline constexpr std::string_view RoomJoinError = "roomJoinError";              // errorCode short, errorMessage text
inline constexpr std::string_view UserEnterRoom = "userEnterRoom";              // user, room
inline constexpr std::string_view UserExitRoom = "userExitRoom";                // user, room
inline constexpr std::string_view UserVariablesUpdate = "userVariablesUpdate";  // changedVars text array; user; changes
inline constexpr std::string_view RoomVariablesUpdate = "roomVariablesUpdate";  // changedVars text array; room; changes
inline constexpr std::string_view RoomGroupSubscribe = "roomGroupSubscribe";    // groupId text
inline constexpr std::string_view RoomGroupUnsubscribe = "roomGroupUnsubscribe";
inline constexpr std::string_view RoomGroupSubscribeError = "roomGroupSubscribeError";  // groupId, errorMessage text
inline constexpr std::string_view RoomGroupUnsubscribeError = "roomGroupUnsubscribeError";
inline constexpr std::string_view AdminMessage = "adminMessage";  // message text
inline constexpr std::string_view ModeratorMessage = "moderatorMessage";

inline constexpr std::array All = {
    Connection,
    ConnectionRetry,
    ConnectionResume,
    ConnectionLost,
    Login,
    LoginError,
    Logout,
    ExtensionResponse,
    PingPong,
    SocketError,
    RoomJoin,
    RoomJoinError,
    UserEnterRoom,
    UserExitRoom,
    UserVariablesUpdate,
    RoomVariablesUpdate,
    RoomGroupSubscribe,
    RoomGroupUnsubscribe,
    RoomGroupSubscribeError,
    RoomGroupUnsubscribeError,
    AdminMessage,
    ModeratorMessage,
};

}  // namespace multiplayer_events

}  // namespace engine
