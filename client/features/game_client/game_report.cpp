#include "client/features/game_client/game_report.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/features/game_client/game_client.h"
#include "client/features/game_client/game_server_info.h"
#include "client/servers/net/http/http_client.h"
#include "client/servers/settings/project/build_time_settings.h"
#include "client/servers/settings/project_settings.h"
#include "engine/app/version.h"
#include "engine/net/byte_stream.h"

namespace KestrowLib {
namespace {

using Extensions::MiscExt::Fmt;

constexpr int AdminPort = 5050;
constexpr int AddressTimeout = 10;
constexpr double SecondsBetweenQuestions = 60;

struct AddressAnswer {
    std::string address = "0.0.0.0";
    double nextQuestion = 0;
};
AddressAnswer& TheAddress() { return engine::Application::Current().Get<AddressAnswer>(); }

void TakeAddress(const WebResponse& response) {
    std::string text = response.HasError() ? std::string() : response.Data();
    while (!text.empty() && std::isspace(static_cast<unsigned char>(text.back()))) text.pop_back();
    if (engine::IsNetworkAddress(text))
        TheAddress() = {text, std::numeric_limits<double>::infinity()};
    else
        KWLog::W(CommonLogCategories::Admin)("Nobody tells this device's public address: {0}",
                                             response.HasError() ? response.Error() : "the answer is none");
}

}  // namespace

std::string PublicAddress() {
    const std::string& service = Settings::AdminMenuSettings::Current().AddressService;
    const double now = engine::RealSeconds();
    if (!service.empty() && now >= TheAddress().nextQuestion) {
        TheAddress().nextQuestion = now + SecondsBetweenQuestions;
        HTTPClient::GetStatic(service.starts_with('/') ? ProjectSettings::GetGameHost() + service : service,
                              HTTPClient::Completion::Free(&TakeAddress), AddressTimeout);
    }
    return TheAddress().address;
}

std::string GameReport::General(const std::string& ofVersion) {
    const GameClient* const client = GameClient::Get();
    return Fmt("\n - Env: {0}\n - Platform: {1}\n - Locale: {2}", ProjectSettings::GetBackofficeEnvironmentLabel(),
               ProjectSettings::GetEnvironmentLabel(), ILocales::Current().LocaleCode()) +
           Fmt("\n - GameName: {0}\n - Game Host: {1}\n - Admin Port: {2}", ProjectSettings::GetGameName(),
               ProjectSettings::GetGameHost(), AdminPort) +
           Fmt("\n - PublicIp: {0}\n - PrivateIp: {1}", PublicAddress(), engine::OwnNetworkAddress()) +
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
