#include "client/servers/settings/server/server_settings_provider.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/extensions/callback_extensions.h"
#include "client/base/core/extensions/culture_code.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_game_controller.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/base/util/text/cipher_ext.h"
#include "client/servers/net/http/http_client.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "engine/culture/culture.h"

namespace KestrowLib::Settings {
namespace {

using Kestrow::SDK::Extensions::SafeInvoke;

constexpr int Timeout = 30;
constexpr int NotModified = 304;
constexpr const char* Runtime = "native";  // as the backend knows this client from its headers

std::string FindExternalSource(const std::string& source) {
    if (Extensions::MiscExt::IsURL(source)) return source;
    const auto& sources = DefaultGameServerSettings::Current().Sources;
    const auto found = sources.find(source);
    return found == sources.end() ? "" : found->second;
}

void Fill(const IServerSettingsProvider::Groups& groups, const engine::Table& values, const std::string& url) {
    for (const auto& group : groups) {
        group->Deserialize(values);
        group->SetExternalSource(url);
    }
}

}  // namespace

std::string DefaultServerSettingsProvider::GetPropertiesUrl(const std::string& checksum) {
    const IProjectSettings& project = IProjectSettings::Current();
    return Extensions::MiscExt::BuildURL(project.GetGameHost() + "/api/globalProperties",
                                         {{"category", Runtime},
                                          {"subcategory", project.GetDeviceLabel()},
                                          {"gameName", project.GetGameName()},
                                          {"environment", project.GetEnvironmentLabel()},
                                          {"gameVersion", std::to_string(project.GetGameVersion())},
                                          {"locale", CultureCode()},
                                          {"checksum", engine::Culture::Invariant().ToLower(checksum)}});
}

void DefaultServerSettingsProvider::Load(const std::string& checksum, OnLoaded onFinished) {
    const std::string url = GetPropertiesUrl(checksum);
    IGameController::Current().ServerSettingsLastUsedUrl = url;
    KWLog::L(CommonLogCategories::GlobalProperties)("url: {0}", url);
    const auto onAnswer = [url, checksum, onFinished](const WebResponse& response) {
        if (response.HasError()) {
            KWLog::E(CommonLogCategories::GlobalProperties)("HTTP error receiving server properties [{0}]: {1}", url,
                                                            response.Error());
            return SafeInvoke(onFinished, false, checksum, std::nullopt);
        }
        if (response.ResponseCode() == NotModified || !response.HasData()) {
            KWLog::L(CommonLogCategories::GlobalProperties)("Received properties: {0}", "<unmodified>");
            return SafeInvoke(onFinished, true, checksum, std::nullopt);
        }
        const std::optional<engine::Table>& properties = response.GetResultHash();
        if (!properties) {
            KWLog::E(CommonLogCategories::GlobalProperties)(
                "What [{0}] answered are no properties: {1} bytes of something else", url, response.Data().size());
            return SafeInvoke(onFinished, false, checksum, std::nullopt);
        }
        KWLog::L(CommonLogCategories::GlobalProperties)("Received properties: {0} groups in {1} bytes",
                                                        properties->Size(), response.Data().size());
        IGameController::Current().ServerSettingsLastReceivedProperties = *properties;
        SafeInvoke(onFinished, true, Kestrow::SDK::Extensions::CipherExt::GenerateSHA1(response.Data()), properties);
    };
    HTTPClient::GetStatic(url, {*this, onAnswer}, Timeout);
}

void DefaultServerSettingsProvider::LoadExternal(const std::string& source, const Groups& targets,
                                                 engine::Delegate<void(bool success)> onFinished) {
    const std::string url = FindExternalSource(source);
    if (url.empty()) {
        Fill(targets, {}, url);
        return SafeInvoke(onFinished, true);
    }
    const auto onAnswer = [url, targets, onFinished](const WebResponse& response) {
        const std::optional<engine::Table>& values = response.GetResultHash();
        const bool success = !response.HasError() && values;
        if (success)
            Fill(targets, *values, url);
        else
            KWLog::E(CommonLogCategories::GlobalProperties)("There are no settings at [{0}]: {1}", url,
                                                            response.HasError() ? response.Error() : "no JSON object");
        SafeInvoke(onFinished, success);
    };
    HTTPClient::GetStatic(url, {*this, onAnswer}, Timeout);
}

}  // namespace KestrowLib::Settings
