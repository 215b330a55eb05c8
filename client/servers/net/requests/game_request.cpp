#include "client/servers/net/requests/game_request.h"

namespace KestrowLib {

bool SendGameRequest(const std::string& command, const engine::GameServerObject& parameters, RequestTarget target) {
    auto& server = IGameServerClient::Current();
    if (target == RequestTarget::Zone) return server.SendRequest(command, parameters);
    return server.GetLastJoinedRoom() && server.SendRoomRequest(command, parameters);
}

}  // namespace KestrowLib
