#include "client/features/game_client/game_report.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/features/game_client/game_client.h"
#include "client/features/game_client/game_server_info.h"
#include "client/servers/net/http/http_client.h"
#include "client/servers/settings/project/build_time_settings.h"
#include "client/servers/settings/project_settings.h"
#include "client/shell/app/device_report.h"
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

std::string PlayerReport(const GameClient& client) {
    const UserVariables& player = *client.PlayerVariables();
    const auto me = client.MySelf();
    return Fmt("\n\nPLAYER:\n - KestrowId: {0}\n - PlayerId: {1}\n - Coins: {2}\n - Credits: {3}\n - Country: {4}",
               client.GetPlayerKestrowId(), me ? me->id : 0, player.Coins, player.Credits, player.Country) +
           Fmt("\n - NickName: {0}\n - EconomicLogType: {1}", client.GetPlayerName(), player.EconomicLogType);
}

std::string ServerReport(const GameClient& client) {
    using namespace GameServerInfo;
    const auto room = IGameServerClient::Current().GetLastJoinedRoom();
    return Fmt("\n\nGAME SERVER:\n - Connected: {0}\n - Debug: {1}\n - Host: {2}:{3}\n - Version: {4}\n - Zone: {5}",
               client.IsTheoreticallyConnected(), IsGameServerDebug(), GetGameServerIP(), GetGameServerPort(),
               GetGameServerVersion(), GetGameServerZone()) +
           Fmt("\n - Connection mode: {0}\n - Room: {1}", GetGameServerConnectionMode(), room ? room->name : "---");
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

std::string GameReport() {
    std::string report = DeviceReport(ProjectSettings::GetBackofficeEnvironmentLabel()).substr(1);
    const GameClient* const client = GameClient::Get();
    report += Fmt("\n\nNETWORK:\n - Game Host: {0}\n - Admin Port: {1}\n - PublicIp: {2}\n - PrivateIp: {3}",
                  ProjectSettings::GetGameHost(), AdminPort, PublicAddress(), engine::OwnNetworkAddress());
    if (!client) return report;
    report += Fmt("\n - Chat Active: {0}", client->ChatSubscribed());
    if (client->GetPlayerKestrowId() != 0) report += PlayerReport(*client);
    return report + ServerReport(*client);
}

}  // namespace KestrowLib
