#include "client/shell/entry/maintenance_status.h"

#include "client/net/http/http_client.h"
#include "client/settings/project_settings.h"

namespace KestrowLib::ConnectionHelpers {

constexpr int Timeout = 10;

void RequestMaintenanceStatus(engine::Delegate<void(bool isInMaintenance)> onAnswer) {
    const std::string url =
        ProjectSettings::GetGameHost() + "/home/game/" + ProjectSettings::GetGameName() + "/maintenance";
    const auto onResponse = [onAnswer](const WebResponse& response) {
        const auto& answer = response.GetResultHash();
        const bool* isInMaintenance = answer && !response.HasError() ? (*answer)["maintenance"].If<bool>() : nullptr;
        onAnswer(isInMaintenance && *isInMaintenance);
    };
    HTTPClient::GetStatic(url, engine::Delegate<void(const WebResponse&)>::Free(onResponse), Timeout);
}

}  // namespace KestrowLib::ConnectionHelpers
