#pragma once

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/neighbours/i_native_dialogs.h"
#include "client/servers/connection/social/social_ports.h"

namespace KestrowLib {

/// Plays the part of the social network where there is none: asks the person in a dialog whether they want to log in,
/// and has the test servers sign a token for a person of this device.
class FacebookStandIn : public IFacebookPluginService {
public:
    static void Describe(engine::ClassBuilder<FacebookStandIn>& type);

    bool IsInitialized() const override { return isInitialized_; }
    bool IsLoggedIn() const override { return token_.has_value(); }
    const std::optional<AccessToken>& CurrentAccessToken() const override { return token_; }
    engine::Task<bool> Init(const FacebookKitOptions& options) override;
    void ActivateApp() override {}
    engine::Task<std::optional<AccessToken>> LogInWithReadPermissions(std::vector<std::string> permissions) override;
    engine::Task<std::optional<AccessToken>> RefreshCurrentAccessToken() override;
    void LogOut() override { token_.reset(); }
    void SetAdvertiserTrackingEnabled(bool) override {}

private:
    IOC::ServiceBridge<INativeDialogs> dialogs_;
    std::optional<AccessToken> token_;
    bool isInitialized_ = false;
};

/// The same for the games services.
class GooglePlayStandIn : public IGooglePlayPluginService {
public:
    static void Describe(engine::ClassBuilder<GooglePlayStandIn>& type);
    void SetClientIds(const std::string&, const std::string&) override {}
    engine::Task<LoginStatus> ManuallyAuthenticate() override;
    bool IsAuthenticated() const override { return isAuthenticated_; }
    engine::Task<std::string> RequestServerSideAccess() override;

private:
    IOC::ServiceBridge<INativeDialogs> dialogs_;
    bool isAuthenticated_ = false;
};

}  // namespace KestrowLib
