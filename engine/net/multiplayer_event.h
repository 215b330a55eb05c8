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
};

using MultiplayerEventPtr = std::shared_ptr<const MultiplayerEvent>;

namespace multiplayer_events {

inline constexpr std::string_view kConnection = "connection";            // success bool
inline constexpr std::string_view kConnectionRetry = "connectionRetry";  // the line broke, the session may live on
inline constexpr std::string_view kConnectionResume = "connectionResume";
inline constexpr std::string_view kConnectionLost = "connectionLost";
inline constexpr std::string_view kLogin = "login";            // data object
inline constexpr std::string_view kLoginError = "loginError";  // errorCode short, errorMessage text
inline constexpr std::string_view kLogout = "logout";
inline constexpr std::string_view kExtensionResponse = "extensionResponse";  // cmd text, params object; room
inline constexpr std::string_view kPingPong = "pingPong";                    // lagValue int, in milliseconds
inline constexpr std::string_view kSocketError = "socketError";
inline constexpr std::string_view kRoomJoin = "roomJoin";                        // room
inline constexpr std::string_view kRoomJoinError = "roomJoinError";              // errorCode short, errorMessage text
inline constexpr std::string_view kUserEnterRoom = "userEnterRoom";              // user, room
inline constexpr std::string_view kUserExitRoom = "userExitRoom";                // user, room
inline constexpr std::string_view kUserVariablesUpdate = "userVariablesUpdate";  // changedVars text array; user
inline constexpr std::string_view kRoomVariablesUpdate = "roomVariablesUpdate";  // changedVars text array; room
inline constexpr std::string_view kRoomGroupSubscribe = "roomGroupSubscribe";    // groupId text
inline constexpr std::string_view kRoomGroupUnsubscribe = "roomGroupUnsubscribe";
inline constexpr std::string_view kRoomGroupSubscribeError = "roomGroupSubscribeError";  // groupId, errorMessage text
inline constexpr std::string_view kRoomGroupUnsubscribeError = "roomGroupUnsubscribeError";
inline constexpr std::string_view kAdminMessage = "adminMessage";  // message text
inline constexpr std::string_view kModeratorMessage = "moderatorMessage";

inline constexpr std::array kAll = {
    kConnection,
    kConnectionRetry,
    kConnectionResume,
    kConnectionLost,
    kLogin,
    kLoginError,
    kLogout,
    kExtensionResponse,
    kPingPong,
    kSocketError,
    kRoomJoin,
    kRoomJoinError,
    kUserEnterRoom,
    kUserExitRoom,
    kUserVariablesUpdate,
    kRoomVariablesUpdate,
    kRoomGroupSubscribe,
    kRoomGroupUnsubscribe,
    kRoomGroupSubscribeError,
    kRoomGroupUnsubscribeError,
    kAdminMessage,
    kModeratorMessage,
};

}  // namespace multiplayer_events

}  // namespace engine
