#include "client/base/core/ioc/bucket.h"
#include "client/servers/net/connection/base_game_server_connection_service.h"
#include "client/servers/net/facade/default_game_server_client.h"
#include "client/servers/net/http/backend_web_service_endpoint_resolver_service.h"
#include "client/servers/net/http/i_http_client_service.h"
#include "client/servers/net/rest/rest_client_service.h"
#include "client/servers/net/rest/server_response_handler.h"
#include "client/servers/net/transport/base_game_server_transport.h"
#include "client/subsystems.h"
#include "engine/types/type_of.h"

namespace {

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace KestrowLib;
    services.Add<IHttpClientService, HTTPClientServiceProxy>()
        .Add<IBackendWebServiceEndpointResolverService, BackendWebServiceEndpointResolverService>()
        .Add<IRestClientService, RestClientServiceProxy>()
        .Add<IServerResponseHandler, ServerResponseHandler>();
    services.Add<IGameServerTransport, BaseGameServerTransport>()
        .Add<IServerEvents, BaseGameServerTransport>()
        .Add<IGameServerClient, DefaultGameServerClient>(false)
        .Add<IGameServerClientConnection, BaseGameServerClientService>()
        .Add<IGameServerConnection, BaseGameServerConnectionService>();
}

}  // namespace

const Subsystem Subsystems::Net{.addServices = AddServices};
