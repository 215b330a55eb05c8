#include "client/screens/content/pictures/avatar_address.h"

#include <algorithm>
#include <map>
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/util/text/path_utils.h"
#include "client/servers/net/http/backend_web_service_endpoint_resolver_service.h"
#include "engine/app/application.h"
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

namespace {
struct Asked {
    std::map<std::int64_t, std::vector<std::string>> byUser;
};
std::vector<std::string>& AskedBy(std::int64_t userId) {
    return engine::Application::Current().Get<Asked>().byUser[userId];
}
}  // namespace

std::string OfGame(std::int64_t userId, const std::string& host, int pixels) {
    const std::string size = std::to_string(pixels);
    std::string url =
        Extensions::MiscExt::BuildURL(Extensions::MiscExt::Fmt("{0}/api/game/{1}/user/{2}/picture", host,
                                                               IGameClient::Current().IdVideoGame(), userId),
                                      {{"width", size}, {"height", size}});
    auto& asked = AskedBy(userId);
    if (std::ranges::find(asked, url) == asked.end()) asked.push_back(url);
    return url;
}

const std::vector<std::string>& AskedOfGame(std::int64_t userId) { return AskedBy(userId); }

}  // namespace KestrowLib::AvatarAddress
