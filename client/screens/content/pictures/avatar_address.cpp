#include "client/screens/content/pictures/avatar_address.h"

#include <map>
#include <set>

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/base/util/text/path_utils.h"
#include "client/servers/net/http/backend_web_service_endpoint_resolver_service.h"
#include "engine/app/application.h"
#include "engine/base/errors.h"

namespace KestrowLib::AvatarAddress {
namespace {

/// Each was made for somebody who asks for the picture then.
struct GameAddresses {
    std::map<std::int64_t, std::set<std::string>> byUser;
};

}  // namespace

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

std::string OfGame(std::int64_t userId, const std::string& host, int pixels) {
    const std::string size = std::to_string(pixels);
    const std::string url =
        Extensions::MiscExt::BuildURL(Extensions::MiscExt::Fmt("{0}/api/game/{1}/user/{2}/picture", host,
                                                               IGameClient::Current().IdVideoGame(), userId),
                                      {{"width", size}, {"height", size}});
    engine::Application::Current().Get<GameAddresses>().byUser[userId].insert(url);
    return url;
}

std::vector<std::string> All(std::int64_t userId, const std::string& avatarUrl) {
    const auto& older = engine::Application::Current().Get<GameAddresses>().byUser[userId];
    std::vector<std::string> addresses(older.begin(), older.end());
    for (const AvatarType type : {AvatarType::SmallAvatar, AvatarType::MediumAvatar, AvatarType::BigAvatar})
        addresses.push_back(Of(userId, avatarUrl, type));
    return addresses;
}

}  // namespace KestrowLib::AvatarAddress
