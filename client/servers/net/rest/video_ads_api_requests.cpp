#include "client/servers/net/rest/video_ads_api_requests.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/servers/net/rest/backend.h"
#include "client/servers/net/rest/rest_client.h"
#include "client/servers/settings/project_settings.h"

namespace KestrowLib::VideoAdsApiRequests {

std::string DoubleRewardPath() { return "/game/" + std::to_string(ProjectSettings::GetGameId()) + "/video/double"; }

engine::Task<engine::ValueList> GetDoubleReward(std::string zone, engine::ValueList idBenefits) {
    const std::string path = DoubleRewardPath();
    const engine::Table query{
        {"kestrowToken", RESTClient::GetKestrowToken()}, {"zone", zone}, {"idBenefits", idBenefits}};
    const engine::Table answer = co_await Backend::GetOnce<engine::Table>(path, query);
    co_return Extensions::MiscExt::GetList(answer, "prizes");
}

}  // namespace KestrowLib::VideoAdsApiRequests
