#pragma once

#include "client/base/core/events/app_events.h"
#include "client/servers/connection/login_platforms.h"
#include "client/servers/connection/social/social_ports.h"
#include "engine/assets/data_asset.h"

namespace KestrowLib {

/// How this game is known to the social network: assets/settings/facebook.json.
class FacebookRuntimeSettings : public engine::DataAsset {
public:
    static void Describe(engine::ClassBuilder<FacebookRuntimeSettings>& type);

    std::string AppId, AppIdDemo, AppIdDev;
    std::string LoginPermissions;  ///< with commas between them
    std::string AppPage;           ///< where people read about the game
    bool Cookie = true, FrictionlessRequests = true, Logging = false, Status = true, Xfbml = false;  ///< of its kit
    /// For the back office that the game talks to.
    const std::string& AppIdOfEnvironment() const;
    static std::shared_ptr<const FacebookRuntimeSettings> Current();
};

/// The names in a text with commas between them; empty ones don't count.
std::vector<std::string> SplitPermissions(const std::string& scope);

/// Starts the social network's kit, and lets logins wait for it.
class IFacebookSigningService : public IOC::IService {
public:
    virtual engine::Task<bool> InitOrActivate() = 0;
    /// None when the person doesn't want to, or when the kit can't start.
    virtual engine::Task<std::optional<AccessToken>> Login(std::string permissions) = 0;
    virtual void Logout() = 0;
    virtual bool IsLoggedIn() const = 0;
    virtual const std::optional<AccessToken>& Token() const = 0;
    virtual engine::Task<std::optional<AccessToken>> RefreshCurrentAccessToken() = 0;
};

class FacebookSigningService : public IFacebookSigningService, public IOC::IPostInjectionHook {
public:
    static void Describe(engine::ClassBuilder<FacebookSigningService>& type);
    void PostInjection() override;

    engine::Task<bool> InitOrActivate() override;
    engine::Task<std::optional<AccessToken>> Login(std::string permissions) override;
    void Logout() override { plugin_->LogOut(); }
    bool IsLoggedIn() const override { return plugin_->IsLoggedIn(); }
    const std::optional<AccessToken>& Token() const override { return plugin_->CurrentAccessToken(); }
    engine::Task<std::optional<AccessToken>> RefreshCurrentAccessToken() override {
        return plugin_->RefreshCurrentAccessToken();
    }

private:
    engine::Task<bool> Init();
    engine::Task<bool> Start();
    void OnTermsAccepted(const Events::TermsOfServiceAcceptedEvent&);
    engine::Task<> SetUpTracking();

    IOC::ServiceBridge<IFacebookPluginService> plugin_;
    IOC::ServiceBridge<IOutsideIds> outside_;
    std::optional<engine::Task<bool>> start_;  ///< under way, or done
    bool areTermsAccepted_ = false;
    bool isTrackingSet_ = false;
};

/// Remembers what the player has agreed to share, so that nobody is asked twice.
class IFacebookPermissionService : public IOC::IService {
public:
    /// Something of it was never agreed to.
    virtual bool ShouldAskForPermission(const std::string& scope) const = 0;
    virtual void SaveAcceptedPermissions(const std::string& scope) = 0;
    /// The present login allows all of it.
    virtual bool ArePermissionsGranted(const std::string& scope) const = 0;
};
class FacebookPermissionService : public IFacebookPermissionService {
public:
    static void Describe(engine::ClassBuilder<FacebookPermissionService>& type);
    bool ShouldAskForPermission(const std::string& scope) const override;
    void SaveAcceptedPermissions(const std::string& scope) override;
    bool ArePermissionsGranted(const std::string& scope) const override;

private:
    IOC::ServiceBridge<IFacebookPluginService> plugin_;
};

/// Logins that something else needs: an invitation, a share.
class ISocialPlatformService : public IOC::IService {
public:
    /// Asks the player only when there is no login that can still be used. Fails with a ConnectionException.
    virtual engine::Task<> LoginIfNotLogged() = 0;
};

class FacebookPlatformService : public BaseLoginPlatformService, public ISocialPlatformService {
public:
    static void Describe(engine::ClassBuilder<FacebookPlatformService>& type);

    /// "permissions": others than the game asks for usually.
    engine::Task<KestrowToken> Login(engine::Table parameters) override;
    engine::Task<KestrowToken> Merge() override;
    engine::Task<> Renew() override;
    engine::Task<> LoginIfNotLogged() override;

protected:
    engine::Task<engine::Table> FetchNewCredentials() override;
    engine::Task<engine::Table> FetchCredentials() override;
    LoginPlatform Platform() const override { return LoginPlatform::Facebook; }
    std::string ProviderKey() const override { return "facebook"; }

private:
    engine::Task<engine::Table> AskPlayer(std::string permissions);
    void ForgetRefusedToken(const ConnectionException& error);
    bool IsTokenUsable() const;

    IOC::ServiceBridge<IFacebookSigningService> signing_;
};

/// How this game is known to the games services: assets/settings/google_play.json.
class GooglePlayRuntimeSettings : public engine::DataAsset {
public:
    static void Describe(engine::ClassBuilder<GooglePlayRuntimeSettings>& type);

    std::string ClientId, WebAppClientId;
};

/// What came of signing in with the games services.
struct GamesLogin {
    KestrowLib::LoginStatus Status = KestrowLib::LoginStatus::Error;
    std::string Code;  ///< lets the backend in once; a secret
};

class IGooglePlaySigningService : public IOC::IService {
public:
    virtual engine::Task<GamesLogin> Login() = 0;
    virtual bool IsAuthenticated() const = 0;
};

class GooglePlaySigningService : public IGooglePlaySigningService, public IOC::IPostInjectionHook {
public:
    static void Describe(engine::ClassBuilder<GooglePlaySigningService>& type);
    void PostInjection() override;

    engine::Task<GamesLogin> Login() override;
    bool IsAuthenticated() const override { return plugin_->IsAuthenticated(); }

private:
    IOC::ServiceBridge<IGooglePlayPluginService> plugin_;
};

class GooglePlayLoginPlatformService : public BaseLoginPlatformService, public ISocialPlatformService {
public:
    static void Describe(engine::ClassBuilder<GooglePlayLoginPlatformService>& type);

    engine::Task<KestrowToken> Login(engine::Table parameters) override;
    engine::Task<> Renew() override;
    engine::Task<> LoginIfNotLogged() override;

protected:
    /// Each code can be used once.
    engine::Task<engine::Table> FetchCredentials() override;
    LoginPlatform Platform() const override { return LoginPlatform::GooglePlay; }
    std::string ProviderKey() const override { return "google-play"; }

private:
    IOC::ServiceBridge<IGooglePlaySigningService> signing_;
};

}  // namespace KestrowLib
