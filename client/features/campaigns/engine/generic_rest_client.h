#pragma once

#include "client/servers/net/rest/rest_client_service.h"

namespace Kestrow::SDK::Campaign {

/// The campaigns' own way to the backend, for hosts that bring none: below "/api" of the game's host, with the player's
/// token. It can ask and post; the campaigns need no more.
class CampaignManagerGenericRestClient : public KestrowLib::IRestClientService {
public:
    /// Where nobody has registered another one.
    static void InjectIfMissing();

    void Get(const std::string& path, const engine::Table& extraParams, const engine::Table& headers,
             KestrowLib::BackendWebService webService, KestrowLib::OnRESTRequestCompleted onCompleted) override;
    void Post(const std::string& path, const engine::Table& extraParams, std::optional<std::string> data,
              const engine::Table& headers, KestrowLib::BackendWebService webService,
              KestrowLib::OnRESTRequestCompleted onCompleted) override;

    // These throw.

    void Form(const std::string& path, const engine::Table&, const engine::Table&, KestrowLib::BackendWebService,
              KestrowLib::OnRESTRequestCompleted) override;
    void Put(const std::string& path, const engine::Table&, const engine::Table&, KestrowLib::BackendWebService,
             KestrowLib::OnRESTRequestCompleted) override;
    void Delete(const std::string& path, const engine::Table&, const engine::Table&, KestrowLib::BackendWebService,
                KestrowLib::OnRESTRequestCompleted) override;
};

}  // namespace Kestrow::SDK::Campaign
