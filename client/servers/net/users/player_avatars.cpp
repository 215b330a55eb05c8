/*
 * Makes the avatar cache forget a player's pictures at the address that the endpoint service
 * resolves for them.
 */
#include "client/servers/net/users/player_avatars.h"

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_avatar_cache.h"
#include "client/servers/net/http/backend_web_service_endpoint_resolver_service.h"

namespace KestrowLib {

void SearchAndRefreshAvatars(std::int64_t kestrowId) {
    const auto endpoints = IOC::ActiveContainer::Resolve<IBackendWebServiceEndpointResolverService>();
    try {
        // The endpoint is resolved before Forget is entered, so when that throws, the cache keeps
        // what it has. Other kinds of exception reach the caller.
        IAvatarCache::Current().Forget(kestrowId, endpoints->ResolveEndpoint(BackendWebService::VeZavera));
    } catch (const engine::MissingReferenceException& error) {
        using Kestrow::SDK::Diagnostics::CoreLogger;
        CoreLogger::GameServer().Warning()("The player's pictures stay as they are: {0}", error);
    }
}

}  // namespace KestrowLib
