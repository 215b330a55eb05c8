#pragma once

#include "client/core/neighbours/i_connection_data_provider.h"

namespace TandrelRudivirod::Application {

/// A guest at the local servers: a name of this device, kept between starts, and the address that GAME_SERVER holds
/// ("127.0.0.1:9933"). Stands in until players can sign in.
class GuestConnectionData : public KestrowLib::IConnectionDataProvider {
public:
    GuestConnectionData();

    std::string SessionId() const override { return {}; }
    std::string CountryCode() const override { return {}; }
    std::string KestrowDeviceId() const override { return {}; }
    std::string GetCachedAuthTokenString() const override { return {}; }
    std::shared_ptr<const KestrowLib::GameServerConfiguration> GetCachedGameServerConfiguration() const override {
        return server_;
    }
    std::shared_ptr<const KestrowLib::GameServerCredentials> GetCachedGameServerCredentials() const override {
        return guest_;
    }

private:
    std::shared_ptr<const KestrowLib::GameServerConfiguration> server_;
    std::shared_ptr<const KestrowLib::GameServerCredentials> guest_;
};

}  // namespace TandrelRudivirod::Application
