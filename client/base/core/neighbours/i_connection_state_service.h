#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

#include "client/base/core/ioc/service.h"
#include "client/base/core/neighbours/request_error.h"
#include "engine/base/delegate.h"

namespace KestrowLib {

/// Who vouches for the player at a login.
enum class LoginPlatform : std::int32_t { None = -1, Guest, Facebook, Apple, GooglePlay, Huawei };
std::vector<engine::EnumValue> EnumNames(LoginPlatform*);

/// A game server that the player can be on.
struct HostItem {
    std::string Name, Host;
    std::int32_t Port = 0;
    std::int32_t Id = 0;

    /// The player is on it.
    bool IsCurrentHost() const;
    std::string ToString() const;
};

/// The player's way through login, session and game server, as far as the rest of the game can change it. It tells of
/// its steps through ConnectionEvents. Without such a service there is no connection.
class IConnectionStateService : public IOC::IService {
public:
    static void Describe(engine::ClassBuilder<IConnectionStateService>& type);
    ~IConnectionStateService() override = 0;
    /// For those who don't take their services from the container.
    static IConnectionStateService& Current();

    using OnFailed = engine::Delegate<void(const RequestError&)>;

    /// The way begins. Once; later calls change nothing.
    virtual void Initialize() {}
    /// The servers have said where everything is.
    virtual void OnReceivedGlobalProperties() {}
    virtual void OnPause(bool /*paused*/) {}
    /// The game server may be out of reach: find out, and connect again.
    virtual void CheckMaintenance() {}

    virtual bool IsSupported(LoginPlatform platform) const { return platform == LoginPlatform::Guest; }
    /// A login is under way, or has worked: there is nothing to choose.
    virtual bool IsLoggingIn() const { return false; }
    /// The player has chosen how to log in, on the login scene. One of the two is called once: when the game server has
    /// let the player in, or when something came between; with no error when they have logged out. Without `onFailed`
    /// the player is told.
    virtual void Login(LoginPlatform /*platform*/, engine::Delegate<void()> /*onLogin*/ = {}, OnFailed onFailed = {}) {
        onFailed({.ErrorCode = RequestErrorCode::LoginError});
    }
    /// Makes one account of the player's and the one that they have elsewhere. Answers like Login.
    virtual void Merge(LoginPlatform /*platform*/, engine::Delegate<void()> /*onMerged*/ = {}, OnFailed onFailed = {}) {
        onFailed({.ErrorCode = RequestErrorCode::MergeError});
    }
    /// Out and in again on the same line, so that the game server reads the player anew.
    virtual void ReloginToGameServer() {}
    virtual bool IsConnectedAndLoggedInToGameServer() { return false; }
    /// Forgets the player, who comes to the login scene; `notify` says so first.
    virtual void FullDisconnect(bool /*notify*/) {}

    /// Players can log out, and make one account of two.
    virtual bool HasAccounts() const { return false; }

    /// The social network vouches for the player.
    virtual bool IsLoggedWithFacebook() const { return false; }
    void MergeToFacebook(engine::Delegate<void()> onMerged, OnFailed onFailed) {
        Merge(LoginPlatform::Facebook, std::move(onMerged), std::move(onFailed));
    }
    /// Tells the player.
    virtual void NotifyError(const RequestError&) {}

    /// The game servers that the lobby names.
    virtual std::vector<HostItem> GetAvailableHosts() const { return {}; }
    std::optional<HostItem> FindHostWithId(std::int32_t hostId) const;
    /// The one after that which the player is on, from the last on the first; none when there is no other.
    std::optional<HostItem> GetNextAvailableHost() const;
    virtual bool IsOnHost(const HostItem& /*host*/) const { return false; }
    virtual void MigrateHost(std::int32_t /*hostId*/, engine::Delegate<void(bool success)> onMigrated) {
        onMigrated(false);
    }
    void ForceDisconnect() { FullDisconnect(true); }
};

}  // namespace KestrowLib
