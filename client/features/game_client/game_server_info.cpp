#include "client/features/game_client/game_server_info.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/i_connection_data_provider.h"
#include "client/servers/net/connection/game_server_records.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/transport/base_game_server_transport.h"

namespace KestrowLib::GameServerInfo {
namespace {

GameServerConfiguration ChosenServer() {
    const auto server = IOC::ActiveContainer::Resolve<IConnectionDataProvider>()->GetCachedGameServerConfiguration();
    return server ? *server : GameServerConfiguration();
}

engine::IMultiplayerClient& Line() { return IGameServerClient::Current().GetClientInstance(); }

void ToggleLog(CommonLogCategories category) {
    const std::string& id = KWLog::ToLogHash(category);
    KWLog::IsEnabled(category) ? KWLog::SuppressLogCat(id) : KWLog::EnableLogCat(id);
}

}  // namespace

std::string Host() { return ChosenServer().Host; }
std::int32_t Port() { return ChosenServer().Port; }
std::string Zone() { return ChosenServer().Zone; }

std::string LoginUsername() {
    const auto login = IOC::ActiveContainer::Resolve<IConnectionDataProvider>()->GetCachedGameServerCredentials();
    return login ? login->Username : std::string();
}

std::string GetGameServerVersion() { return Line().Version(); }
std::string GetGameServerIP() { return Line().CurrentIp(); }
std::int32_t GetGameServerPort() { return Line().Port(); }
std::string GetGameServerZone() { return Line().Zone(); }
std::string GetGameServerTimes() {
    const auto transport = IOC::ActiveContainer::Resolve<IGameServerTransport>();
    const auto* const known = dynamic_cast<const BaseGameServerTransport*>(&transport.Service());
    const std::string times = known ? known->Clock().Dump() : std::string();
    return times.substr(std::min(times.find('\n'), times.size()));
}
std::string GetGameServerConnectionMode() { return Line().IsConnected() ? "Socket" : ""; }

bool IsGameServerLogEnabled() { return KWLog::IsEnabled(CommonLogCategories::GameServerEventLog); }
void ToggleGameServerLog() { ToggleLog(CommonLogCategories::GameServerEventLog); }
bool IsGameServerDebug() { return KWLog::IsEnabled(CommonLogCategories::GameServer); }
void ToggleGameServerDebug() { ToggleLog(CommonLogCategories::GameServer); }

std::string GameServerParamToString(const engine::GameServerValue* value) {
    if (!value || value->IsNull()) return "INVALID DATA";
    const auto* const text = value->If<std::string>();
    return text ? *text : value->ToJson();
}

}  // namespace KestrowLib::GameServerInfo
