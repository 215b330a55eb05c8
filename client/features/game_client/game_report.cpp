#include "client/features/game_client/game_report.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/game_client/game_client.h"
#include "client/features/game_client/game_server_info.h"
#include "client/servers/net/http/net_utils.h"
#include "client/servers/settings/project_settings.h"
#include "engine/app/version.h"

namespace KestrowLib {
namespace {

using Extensions::MiscExt::Fmt;

constexpr int AdminPort = 5050;

}  // namespace

std::string GameReport::General(const std::string& ofVersion) {
    const GameClient* const client = GameClient::Get();
    return Fmt("\n - Env: {0}\n - Platform: {1}\n - Locale: {2}", ProjectSettings::GetBackofficeEnvironmentLabel(),
               ProjectSettings::GetEnvironmentLabel(), ILocales::Current().LocaleCode()) +
           Fmt("\n - GameName: {0}\n - Game Host: {1}\n - Admin Port: {2}", ProjectSettings::GetGameName(),
               ProjectSettings::GetGameHost(), AdminPort) +
           Fmt("\n - PublicIp: {0}\n - PrivateIp: {1}", NetUtils::GetPublicIp(), NetUtils::GetPrivateIp()) +
           Fmt("\n - Version: v{0} [{1}]", ProjectSettings::GetBundleVersion(), ProjectSettings::GetGameVersion()) +
           ofVersion +
           Fmt("\n - Chat Active: {0}\n - Engine: {1}", client && client->ChatSubscribed(), engine::Version);
}

std::string GameReport::GameServer() {
    using namespace GameServerInfo;
    const GameClient* const client = GameClient::Get();
    if (!client) return {};
    const auto room = IGameServerClient::Current().GetLastJoinedRoom();
    return Fmt("\n - Connected: {0}\n - Debug: {1}\n - Host: {2}:{3}\n - Version: {4}\n - Zone: {5}",
               client->IsTheoreticallyConnected(), IsGameServerDebug(), GetGameServerIP(), GetGameServerPort(),
               GetGameServerVersion(), GetGameServerZone()) +
           Fmt("\n - Connection mode: {0}\n - Room: {1}", GetGameServerConnectionMode(), room ? room->name : "---");
}

}  // namespace KestrowLib
