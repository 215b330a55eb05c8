#include "client/servers/settings/user_config_api_requests.h"

#include "client/base/core/extensions/compression_helper.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/base/util/json/json_extensions.h"
#include "client/servers/net/rest/rest_client.h"

namespace KestrowLib::UserConfigApiRequests {
namespace {

using engine::Table;
using Kestrow::SDK::Extensions::JSONExtensions::ToJSONString;

std::string GenerateApiUrl() {
    const IProjectSettings& game = IProjectSettings::Current();
    return RESTClient::MakePath("/user/config/{0}/{1}", {std::to_string(game.GetGameId()), game.GetGameName()});
}

Table GenerateExtraParams(const std::string& bucket) { return {{"property", bucket}}; }

}  // namespace

void GetUserPrefs(const std::string& bucket, engine::Delegate<void(const Table&)> onSuccess, OnError onError) {
    RESTClient::Get(GenerateApiUrl(), GenerateExtraParams(bucket), {}, BackendWebService::WebApi,
                    OnRESTRequestCompleted::Free([=](const IRESTClientResponse& response) {
                        RESTClient::LegacyResponse(response, onSuccess, onError);
                    }));
}

void PostUserPrefs(const std::string& bucket, engine::Delegate<void()> onSuccess, OnError onError,
                   const Table& settings) {
    const std::string json = ToJSONString(settings).value();
    const Table body{{bucket, Kestrow::SDK::Compression::CompressionHelper::Compress(json)}};
    RESTClient::Post(GenerateApiUrl(), GenerateExtraParams(bucket), ToJSONString(body), {}, BackendWebService::WebApi,
                     OnRESTRequestCompleted::Free([=](const IRESTClientResponse& response) {
                         RESTClient::LegacyResponse(response, onSuccess, onError);
                     }));
}

}  // namespace KestrowLib::UserConfigApiRequests
