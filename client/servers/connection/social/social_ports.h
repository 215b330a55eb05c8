#pragma once

#include <optional>
#include <string>
#include <vector>

#include "client/base/core/ioc/service.h"
#include "engine/tasks/task.h"
#include "engine/types/type.h"

// The outside services that vouch for players. Nothing else in the game knows their kits. On a computer without them
// the services in social_stand_ins.h ask whoever sits there.

namespace KestrowLib {

/// What the social network gives to an app that a person trusts.
struct AccessToken {
    std::string UserId;
    std::string TokenString;          ///< a secret
    std::int64_t ExpirationTime = 0;  ///< milliseconds since 1970, UTC
    std::vector<std::string> Permissions;
};

/// What the network's kit starts with.
struct FacebookKitOptions {
    std::string AppId;
    std::string Locale;  ///< "es_ES"
    bool Cookie = true, FrictionlessRequests = true, Logging = false, Status = true, Xfbml = false;
};

class IFacebookPluginService : public IOC::IService {
public:
    virtual bool IsInitialized() const = 0;
    virtual bool IsLoggedIn() const = 0;
    /// None without a login.
    virtual const std::optional<AccessToken>& CurrentAccessToken() const = 0;
    /// False when the network's kit can't start.
    virtual engine::Task<bool> Init(const FacebookKitOptions& options) = 0;
    virtual void ActivateApp() = 0;
    /// None when the person doesn't want to.
    virtual engine::Task<std::optional<AccessToken>> LogInWithReadPermissions(std::vector<std::string> permissions) = 0;
    virtual engine::Task<std::optional<AccessToken>> RefreshCurrentAccessToken() = 0;
    virtual void LogOut() = 0;
    virtual void SetAdvertiserTrackingEnabled(bool enabled) = 0;
};

/// What came of signing in with the account of a platform.
enum class LoginStatus { SignedIn, NotSignedIn, Cancelled, NotSupported, Error };
inline std::vector<engine::EnumValue> EnumNames(LoginStatus*) {
    return {{"SignedIn", 0}, {"NotSignedIn", 1}, {"Cancelled", 2}, {"NotSupported", 3}, {"Error", 4}};
}

/// The kit of the games services.
class IGooglePlayPluginService : public IOC::IService {
public:
    /// As whom they know the game, and its backend.
    virtual void SetClientIds(const std::string& clientId, const std::string& webAppClientId) = 0;
    virtual engine::Task<LoginStatus> ManuallyAuthenticate() = 0;
    virtual bool IsAuthenticated() const = 0;
    /// A new code that lets the backend in once; a secret. Empty when they give none.
    virtual engine::Task<std::string> RequestServerSideAccess() = 0;
};

}  // namespace KestrowLib
