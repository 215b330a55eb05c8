#pragma once

#include <optional>

#include "client/base/core/neighbours/i_connection_data_provider.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_login_state.h"
#include "client/base/core/react/event.h"
#include "client/servers/connection/connection_records.h"
#include "client/servers/connection/device_identification.h"
#include "client/servers/net/connection/game_server_records.h"

namespace KestrowLib {

/// What the connection and the logins share: who the player is, with which session, and on which game server. Its calls
/// fail with a ConnectionException.
class IConnectionData : public IConnectionDataProvider {
public:
    /// The server's global properties have come.
    bool GPsReady = false;
    /// Counts the logins and logouts: a login that comes later than another one is too late.
    int LoginEdition = 0;
    /// The player has agreed to the terms.
    bool AreToSAccepted = false;

    // Country and session: known after the first answer. The session's id is this client's own, and ends when nobody
    // hears of the player for a while.

    /// "ROW" where the country can't be found out, or not soon.
    virtual engine::Task<std::string> FetchCountryCode() = 0;
    virtual std::string FetchSessionId() = 0;
    virtual bool IsValidSession() const = 0;
    /// The backend doesn't know the player in this session yet.
    virtual bool DidCreateNewSession() const = 0;

    // The login that the device remembers.

    virtual void FetchKwToken() = 0;
    /// There is one, whatever its date: the device's clock may be wrong, and only the servers end a login.
    virtual bool IsValidKwToken() const = 0;
    /// Half of its time is over, by the device's clock.
    virtual bool IsFreshKwTokenDue() const = 0;
    /// The same login goes on.
    virtual void RenewKwToken(const KestrowToken& token) = 0;
    /// Without a token nobody is logged in.
    virtual void UpdateLoginData(const std::optional<KestrowToken>& token, LoginPlatform platform) = 0;
    virtual LoginPlatform GetLoginPlatform() const = 0;
    /// What proves that a guest holds this device: 40 digits.
    virtual std::string NativeDeviceIdSHA1() = 0;

    // With the backend.

    /// The server that was queued, else that which the player was on last, else any.
    virtual engine::Task<> FetchGameServerConfiguration() = 0;
    /// The next fetch asks for this server.
    virtual void QueueHostMigration(std::int32_t hostId) = 0;
    /// Of a new session, or of the one that the backend knows.
    virtual engine::Task<> FetchCredentials(bool isNewSession) = 0;
    /// False also when nobody answers.
    virtual engine::Task<bool> FetchMaintenanceStatus() = 0;

    // The account.

    /// 0 without one.
    virtual std::int64_t GetCachedIdUser() const = 0;
    virtual const AuthExpiration& GetCachedAuthExpiration() const = 0;
    virtual void UpdateAuthExpiration(const engine::Table& answer) = 0;
    virtual UserMergeResponse MergeResult() const = 0;
    virtual void OnPostMerge(UserMergeResponse result) = 0;

    /// Forgets the player; the session and the device stay.
    virtual void PurgeCachedData() = 0;
    virtual std::int32_t ServerReconnectTime() const = 0;

    Kestrow::SDK::React::Event<const std::string&> OnSessionIdRefreshed;
};

/// A step of the connection failed. What the servers say is for the log; players read a text for the code.
class ConnectionException : public std::runtime_error {
public:
    explicit ConnectionException(RequestError error, std::int64_t backendCode = 0)
        : runtime_error(error.ErrorMessage), Error(std::move(error)), BackendCode(backendCode) {}
    const RequestError Error;
    const std::int64_t BackendCode;  ///< of the backend's own words; 0 without them
};

class ConnectionDataProvider : public IConnectionData, public ILoginState {
public:
    static void Describe(engine::ClassBuilder<ConnectionDataProvider>& type);
    ConnectionDataProvider();

    std::string SessionId() const override { return sessionId_; }
    std::string CountryCode() const override { return countryCode_; }
    std::string KestrowDeviceId() const override { return device_->CachedKestrowDeviceId(); }
    std::string GetCachedAuthTokenString() const override { return token_ ? token_->AuthToken : std::string(); }
    std::shared_ptr<const GameServerConfiguration> GetCachedGameServerConfiguration() const override { return server_; }
    std::shared_ptr<const GameServerCredentials> GetCachedGameServerCredentials() const override {
        return credentials_;
    }
    void RefreshLastSessionTimeCheck() override;

    engine::Task<std::string> FetchCountryCode() override;
    std::string FetchSessionId() override;
    bool IsValidSession() const override;
    bool DidCreateNewSession() const override { return didCreateNewSession_; }

    void FetchKwToken() override;
    bool IsValidKwToken() const override { return token_.has_value(); }
    bool IsFreshKwTokenDue() const override;
    void RenewKwToken(const KestrowToken& token) override;
    void UpdateLoginData(const std::optional<KestrowToken>& token, LoginPlatform platform) override;
    LoginPlatform GetLoginPlatform() const override { return loginPlatform_; }
    std::string NativeDeviceIdSHA1() override;

    engine::Task<> FetchGameServerConfiguration() override;
    void QueueHostMigration(std::int32_t hostId) override { migration_ = hostId; }
    engine::Task<> FetchCredentials(bool isNewSession) override;
    engine::Task<bool> FetchMaintenanceStatus() override;

    std::int64_t GetCachedIdUser() const override { return authData_.IdUser(); }
    const AuthExpiration& GetCachedAuthExpiration() const override { return authExpiration_; }
    void UpdateAuthExpiration(const engine::Table& answer) override;
    UserMergeResponse MergeResult() const override { return mergeResult_; }
    void OnPostMerge(UserMergeResponse result) override;

    void PurgeCachedData() override;
    std::int32_t ServerReconnectTime() const override;

    bool IsGuest() const override { return loginPlatform_ == LoginPlatform::Guest; }
    bool HasValidToken() const override { return IsValidKwToken(); }
    int PlayerNumber() const override { return playerNumber_; }

private:
    engine::Task<> AskForCountry();
    engine::Task<bool> AskForServer(std::optional<std::int32_t> hostId);
    void TakeAuthData(AuthData data);
    void ForgetPlayer();

    IOC::ServiceBridge<IDeviceIdentification> device_;
    std::string countryCode_, sessionId_, nativeDeviceIdSHA1_;
    std::int64_t sessionExpirationTime_ = -1;
    bool didCreateNewSession_ = false;
    std::optional<KestrowToken> token_;
    LoginPlatform loginPlatform_ = LoginPlatform::None;
    std::shared_ptr<const GameServerConfiguration> server_;
    std::shared_ptr<const GameServerCredentials> credentials_;
    AuthData authData_;
    std::int64_t player_ = 0;  ///< the account that was known last, until it logs out
    int playerNumber_ = 0;
    AuthExpiration authExpiration_;
    std::optional<std::int32_t> migration_;
    UserMergeResponse mergeResult_ = UserMergeResponse::NOTHING_TO_MERGE;
};

}  // namespace KestrowLib
