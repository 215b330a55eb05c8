#include "client/servers/net/requests/i_room_requests.h"

namespace TandrelRudivirod::Domain::Requests {

engine::GameServerObject ParametersOf(const PlayGameRequestData& table) {
    return {{"mode", GameFramework::GameModeHelper::GetModeExtensionRequest(table.Mode)},
            {"TANDRELRUDIVIROD_ROOM_TOKEN", table.Token}};
}

}  // namespace TandrelRudivirod::Domain::Requests
