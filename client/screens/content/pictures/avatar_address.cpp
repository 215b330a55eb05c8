#include "client/screens/content/pictures/avatar_address.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/util/text/path_utils.h"
#include "client/servers/net/http/backend_web_service_endpoint_resolver_service.h"
#include "engine/base/errors.h"

namespace KestrowLib::AvatarAddress {

std::string Of(std::int64_t userId, const std::string& avatarUrl, AvatarType type) {
    const std::string size = std::to_string(SizeOf(type));
    return Extensions::MiscExt::BuildURL(Utils::CombineURL({avatarUrl, "user", std::to_string(userId)}),
                                         {{"width", size}, {"height", size}});
}

std::string Of(std::int64_t userId, AvatarType type) {
    if (userId < 1) return {};
    const auto resolver = IOC::ActiveContainer::Resolve<IBackendWebServiceEndpointResolverService>();
    try {
        return Of(userId, resolver->ResolveEndpoint(BackendWebService::VeZavera), type);
    } catch (const engine::MissingReferenceException&) {
        return {};
    }
}

}  // namespace KestrowLib::AvatarAddress
