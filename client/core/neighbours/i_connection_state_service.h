#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "client/core/neighbours/neighbour.h"
#include "client/core/neighbours/request_error.h"
#include "engine/base/delegate.h"

namespace KestrowLib {

/// A game server that the player can be on.
struct HostItem {
    std::int32_t Id = 0;
    std::string Name;
    bool IsCurrentHost = false;
};

/// The player's way through login, session and game server, as far as the screens can change it.
class IConnectionStateService : public Neighbour<IConnectionStateService> {
public:
    using OnFailed = engine::Delegate<void(const RequestError&)>;

    /// The social network vouches for the player.
    virtual bool IsLoggedWithFacebook() const { return false; }
    /// Makes one account of this one and that of the social network.
    virtual void MergeToFacebook(engine::Delegate<void()> /*onMerged*/, OnFailed onFailed) {
        onFailed({.ErrorCode = RequestErrorCode::MergeError});
    }
    /// Tells the player.
    virtual void NotifyError(const RequestError&) {}

    virtual std::vector<HostItem> GetAvailableHosts() const { return {}; }
    virtual void MigrateHost(std::int32_t /*hostId*/, engine::Delegate<void(bool success)> onMigrated) {
        onMigrated(false);
    }
    /// Logs the player out everywhere and says so.
    virtual void ForceDisconnect() {}
};

}  // namespace KestrowLib
