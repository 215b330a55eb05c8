#pragma once

#include "client/servers/connection/connection_data_provider.h"

namespace KestrowLib {

/// Somebody who vouches for the player. A login ends with the backend's token, stored; it fails with a
/// ConnectionException.
class ILoginPlatformService : public IOC::IService {
public:
    virtual engine::Task<KestrowToken> Login(engine::Table parameters = {}) = 0;
    /// Gets a fresh token for who plays, if that takes no question to the player. Never fails.
    virtual engine::Task<> Renew() { return engine::Task<>::Done(); }
    /// Makes one account of the player's and that of this platform.
    virtual engine::Task<KestrowToken> Merge() = 0;

    /// An account that is about to be deleted can be kept.
    virtual bool IsCancelDeleteAccountOptionAvailable() const = 0;
    virtual engine::Task<> CancelDeleteAccount() = 0;
    // This game doesn't delete accounts itself.
    virtual bool IsDeleteAccountOptionAvailable() const { return false; }
    virtual void DeleteAccount() = 0;
};

/// What all platforms share: the backend's side of logins and merges.
class BaseLoginPlatformService : public ILoginPlatformService {
public:
    static void Describe(engine::ClassBuilder<BaseLoginPlatformService>& type);

    engine::Task<KestrowToken> Merge() override;
    bool IsCancelDeleteAccountOptionAvailable() const override;
    engine::Task<> CancelDeleteAccount() override;
    void DeleteAccount() override;

protected:
    /// What the platform proves the player with, as fields of a form.
    virtual engine::Task<engine::Table> FetchCredentials() = 0;
    /// The same, when the player may be somebody else there by now.
    virtual engine::Task<engine::Table> FetchNewCredentials() { return FetchCredentials(); }
    virtual LoginPlatform Platform() const = 0;
    /// Its name in the backend's paths; empty for one that no account can be merged into.
    virtual std::string ProviderKey() const { return {}; }

    /// Fails when somebody has logged in or out since that edition of the login.
    void EnsureSamePlayer(int edition, RequestErrorCode onFailure) const;
    /// Exchanges the credentials for a token and stores it.
    engine::Task<KestrowToken> FetchToken(std::string path, engine::Table credentials, RequestErrorCode onFailure);
    engine::Task<> RenewToken(std::string path, engine::Table credentials);

    IOC::ServiceBridge<IConnectionData> connectionData_;

private:
    engine::Task<KestrowToken> LogInInstead(engine::Table credentials);
};

/// Whoever holds the device.
class GuestLoginPlatformService : public BaseLoginPlatformService {
public:
    static void Describe(engine::ClassBuilder<GuestLoginPlatformService>& type);
    engine::Task<KestrowToken> Login(engine::Table parameters) override;
    engine::Task<> Renew() override;

protected:
    engine::Task<engine::Table> FetchCredentials() override;
    LoginPlatform Platform() const override { return LoginPlatform::Guest; }
};

/// Finds the one that vouches for the players of a platform.
class ILoginPlatformProviderService : public IOC::IService {
public:
    /// None for a platform that this game doesn't know.
    virtual ILoginPlatformService* GetPlatformService(LoginPlatform platform) = 0;
};

class BaseLoginPlatformProviderService : public ILoginPlatformProviderService {
public:
    ILoginPlatformService* GetPlatformService(LoginPlatform platform) override;
};

}  // namespace KestrowLib
