/*
 * Pairs the interfaces of the game server connection with their implementations in the container.
 */
#include "client/net/register_game_server.h"

#include "client/core/ioc/bucket.h"
#include "client/net/connection/base_game_server_connection_service.h"
#include "client/net/facade/default_game_server_client.h"
#include "client/net/transport/base_game_server_transport.h"

namespace KestrowLib {

void RegisterGameServer(IOC::BucketBuilder& services) {
    // BaseGameServerTransport stands behind two interfaces, IGameServerTransport and
    // IServerEvents, so a replacement has to implement both or be split over the two lines.
    services.Add<IGameServerTransport, BaseGameServerTransport>()
        .Add<IServerEvents, BaseGameServerTransport>()
        .Add<IGameServerClient, DefaultGameServerClient>(false)
        .Add<IGameServerClientConnection, BaseGameServerClientService>()
        .Add<IGameServerConnection, BaseGameServerConnectionService>();
}

}  // namespace KestrowLib
