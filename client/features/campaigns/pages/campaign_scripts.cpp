#include "client/features/campaigns/pages/campaign_scripts.h"

#include "client/base/util/json/json_extensions.h"
#include "client/base/util/text/cipher_ext.h"
#include "client/base/util/text/uri_utils.h"
#include "client/servers/settings/server/campaigns_server_settings.h"
#include "client/servers/settings/server/default_game_server_settings.h"

namespace Kestrow::SDK::Campaign::CampaignWebViewUtils {
namespace {

using Extensions::JSONExtensions::ToJSONString;

/// Whatever the text holds, it stays one.
std::string Variable(const std::string& name, const std::string& text) {
    return " var " + name + " = \"" + Extensions::CipherExt::ToBase64(std::string_view(text)) + "\";";
}

}  // namespace

std::string BuildURL() {
    using namespace KestrowLib::Settings;
    return UriExtensions::UriUtils::GetCDNRoot() + "/" + CampaignsServerSettings::Current().Options.V2Url + "?_=z" +
           std::to_string(DefaultGameServerSettings::Current().CacheCampaingWebView);
}

std::string BuildStringCarrousel(const std::string& decisions, const engine::Table& metaData) {
    const std::string data = Variable("campaignDataBase64", decisions);
    if (metaData.IsEmpty()) return data + " carousel.clean(); mobileCarouselBuild(campaignDataBase64);";
    return data + Variable("metaDataBase64", ToJSONString(metaData).value_or("{}")) +
           " carousel.clean(); mobileCarouselBuild(campaignDataBase64, metaDataBase64);";
}

std::string BuildStringActionDecision(std::int32_t decision) {
    return " carousel.show(" + std::to_string(decision) + ");";
}

std::string BuildStringPackUpdateRequest(std::int32_t decision, const engine::Table& data) {
    return " var data = " + ToJSONString(data).value_or("{}") + "; carousel.message(" + std::to_string(decision) +
           ", true, data);";
}

std::string BuildStringJavaScript(const std::string& code, const std::string& zoneId) {
    return "mobileEval(function () { " + code + " }, \"" + zoneId + "\")";
}

}  // namespace Kestrow::SDK::Campaign::CampaignWebViewUtils
