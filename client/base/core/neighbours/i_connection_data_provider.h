#pragma once

#include <memory>
#include <string>

#include "client/base/core/ioc/service.h"

namespace KestrowLib {

struct GameServerConfiguration;
struct GameServerCredentials;

/// Who this client is to the servers, as far as the network layer needs it. Texts are empty until they are known.
class IConnectionDataProvider : public IOC::IService {
public:
    static void Describe(engine::ClassBuilder<IConnectionDataProvider>& type);

    virtual std::string SessionId() const = 0;
    virtual std::string CountryCode() const = 0;
    /// As the backend issued it.
    virtual std::string KestrowDeviceId() const = 0;
    /// Of the current login; a secret.
    virtual std::string GetCachedAuthTokenString() const = 0;

    /// The game server that was chosen last, and the player's account there; none before the first time.
    virtual std::shared_ptr<const GameServerConfiguration> GetCachedGameServerConfiguration() const { return {}; }
    virtual std::shared_ptr<const GameServerCredentials> GetCachedGameServerCredentials() const { return {}; }
    /// The player is still there: the session lasts as long as a new one.
    virtual void RefreshLastSessionTimeCheck() {}
};

}  // namespace KestrowLib
