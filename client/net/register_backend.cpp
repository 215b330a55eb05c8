/*
 * Pairs the interfaces of the backend calls with the classes that implement them: HTTP client,
 * endpoint resolver, REST client and response handler. Changing an implementation for the whole
 * program means changing its pair here.
 */
#include "client/net/register_backend.h"

#include "client/core/ioc/bucket.h"
#include "client/net/http/backend_web_service_endpoint_resolver_service.h"
#include "client/net/http/i_http_client_service.h"
#include "client/net/rest/rest_client_service.h"
#include "client/net/rest/server_response_handler.h"

namespace KestrowLib {

void RegisterBackend(IOC::BucketBuilder& services) {
    services.Add<IHttpClientService, HTTPClientServiceProxy>()
        .Add<IBackendWebServiceEndpointResolverService, BackendWebServiceEndpointResolverService>()
        .Add<IRestClientService, RestClientServiceProxy>()
        .Add<IServerResponseHandler, ServerResponseHandler>();
}

}  // namespace KestrowLib
