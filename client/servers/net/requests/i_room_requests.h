#pragma once

#include <string>

#include "client/servers/net/records/game_mode.h"
#include "client/servers/net/rest/i_server_request.h"
#include "engine/net/game_server_object.h"

// What can be asked of the game server from anywhere, each as a service. Their answers mean what those of
// i_game_room_requests.h mean, which are for the turns of a match.

namespace TandrelRudivirod::Domain::Requests {

using KestrowLib::IServerRequest;

struct PlayGameRequestData {
    /// Of the sort of table that the player chose.
    std::string Token;
    GameFramework::GameMode Mode = GameFramework::GameMode::Rudivirod;
};
/// The parameters of "room.play" for it.
engine::GameServerObject ParametersOf(const PlayGameRequestData& table);

class IPlayGameRequest : public IServerRequest<PlayGameRequestData, bool> {};

/// Back to the lobby. True for somebody who only watched.
class IExitGameRequest : public IServerRequest<bool, bool> {};

/// The first match of a new player needs no help any more.
class IDestroyRookieRequest : public IServerRequest<void, bool> {};

}  // namespace TandrelRudivirod::Domain::Requests
