#include "client/features/campaigns/engine/generic_rest_client.h"

#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/ioc/exceptions.h"
#include "client/servers/net/http/http_client.h"
#include "client/servers/settings/project_settings.h"

namespace Kestrow::SDK::Campaign {

using engine::Table;
using KestrowLib::BackendWebService;
using KestrowLib::HTTPClient;
using KestrowLib::OnRESTRequestCompleted;
using KestrowLib::WebResponse;

namespace {

std::string AddressOf(const std::string& path) { return KestrowLib::ProjectSettings::GetGameHost() + "/api" + path; }

Table WithToken(const Table& more) {
    Table headers{{"Authorization", "Token " + KestrowLib::RESTClient::GetKestrowToken()}};
    for (const auto& [name, value] : more) headers.Set(name, value);
    return headers;
}

/// A refusal is told with what the backend has said about it.
HTTPClient::Completion Answer(OnRESTRequestCompleted onCompleted) {
    return HTTPClient::Completion::Free([onCompleted](const WebResponse& response) {
        if (!response.HasError() || !response.HasData()) return onCompleted({nullptr, response});
        const std::string problem = response.Error() + "\nError: " + response.Data();
        onCompleted({nullptr, WebResponse::CreateError(response.ResponseCode(), problem, response.Data())});
    });
}

[[noreturn]] void Refuse(const std::string& path) {
    throw engine::EngineException("Campaigns only ask and post: " + path);
}

}  // namespace

void CampaignManagerGenericRestClient::InjectIfMissing() {
    using KestrowLib::IOC::ActiveContainer;
    try {
        ActiveContainer::Resolve<IRestClientService>({}, false);
    } catch (const KestrowLib::IOC::Exceptions::NotInjected&) {
        ActiveContainer::Inject<IRestClientService>(std::make_shared<CampaignManagerGenericRestClient>());
    }
}

void CampaignManagerGenericRestClient::Get(const std::string& path, const Table& extraParams, const Table& headers,
                                           BackendWebService, OnRESTRequestCompleted onCompleted) {
    HTTPClient::GetStatic(AddressOf(path), extraParams, Answer(std::move(onCompleted)), 30, WithToken(headers));
}

void CampaignManagerGenericRestClient::Post(const std::string& path, const Table& extraParams,
                                            std::optional<std::string>, const Table& headers, BackendWebService,
                                            OnRESTRequestCompleted onCompleted) {
    HTTPClient::PostStatic(AddressOf(path), Answer(std::move(onCompleted)), "", WithToken(headers), extraParams);
}

void CampaignManagerGenericRestClient::Form(const std::string& path, const Table&, const Table&, BackendWebService,
                                            OnRESTRequestCompleted) {
    Refuse(path);
}
void CampaignManagerGenericRestClient::Put(const std::string& path, const Table&, const Table&, BackendWebService,
                                           OnRESTRequestCompleted) {
    Refuse(path);
}
void CampaignManagerGenericRestClient::Delete(const std::string& path, const Table&, const Table&, BackendWebService,
                                              OnRESTRequestCompleted) {
    Refuse(path);
}

}  // namespace Kestrow::SDK::Campaign
