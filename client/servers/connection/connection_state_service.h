#pragma once

#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/react/i_signal_bus.h"
#include "client/servers/connection/reconnection.h"
#include "client/servers/connection/waiting_notice.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/facade/kill_connection_signal.h"

namespace KestrowLib {

/// Takes the player from the start of the program to the game server, and keeps them there. Its states say what is
/// done at each step; all that goes wrong ends in HandleError, which decides how it goes on: no way ends nowhere.
class ConnectionStateService : public IConnectionStateService, public IOC::IPostInjectionHook {
public:
    static void Describe(engine::ClassBuilder<ConnectionStateService>& type);
    void PostInjection() override;

    void Initialize() override;
    void OnReceivedGlobalProperties() override;
    void OnPause(bool paused) override;
    void CheckMaintenance() override;

    bool IsSupported(LoginPlatform platform) const override;
    bool IsLoggingIn() const override;
    void Login(LoginPlatform platform, engine::Delegate<void()> onLogin, OnFailed onFailed) override;
    void Merge(LoginPlatform platform, engine::Delegate<void()> onMerged, OnFailed onFailed) override;
    void ReloginToGameServer() override;
    bool IsConnectedAndLoggedInToGameServer() override { return context_->gameServer->IsConnectedAndLoggedIn(); }
    void FullDisconnect(bool notify) override;

    bool HasAccounts() const override { return true; }
    bool IsLoggedWithFacebook() const override { return context_->data->GetLoginPlatform() == LoginPlatform::Facebook; }
    void NotifyError(const RequestError& error) override;
    std::vector<HostItem> GetAvailableHosts() const override;
    bool IsOnHost(const HostItem& host) const override;
    void MigrateHost(std::int32_t hostId, engine::Delegate<void(bool)> onMigrated) override;

private:
    /// Whoever waits for the next login with the game server. Exactly one of the two is called.
    struct Waiting {
        engine::Delegate<void()> onLogin;
        OnFailed onFailed;
    };
    void WaitForLogin(engine::Delegate<void()> onLogin, OnFailed onFailed);

    void HandleError(const RequestError& error);
    void OnLoginComplete();
    void OnLineLost();
    void OnLineMending();
    void OnResumed();
    void OnTravelComplete(const std::string&, const std::string&) { reconnection_->ForgetPing(); }
    void OnRoomJoin(const ServerCommand&) { notice_->End(); }
    void OnPingPong() {
        reconnection_->OnPingPong();
        RenewLogin();
    }
    void RenewLogin();
    void OnKillConnection(const KillConnectionSignal&) { server_->GetClientInstance().Disconnect(); }
    void OnStateEntered(const std::string& id);
    std::string CurrentState() const;
    void TellWhenLate();
    const char* MissingServer() const;
    void BeginAnew();
    engine::Task<> RepeatStep();
    engine::Task<> EndLogin(RequestError reason, std::optional<Waiting> waiting);
    engine::Task<> ProbeLine();
    void EndStaleConnection();
    engine::Task<> HintAfterMaintenance(bool isRefused);
    engine::Task<> Disconnect();
    engine::Task<> Relogin();
    engine::Task<> Migrate(std::int32_t hostId, engine::Delegate<void(bool)> onMigrated);

    std::shared_ptr<ConnectionContext> context_;
    IOC::ServiceBridge<IGameServerClient> server_;
    IOC::ServiceBridge<Kestrow::SDK::React::ISignalBus> signals_;
    States::StateMachine machine_;
    std::unique_ptr<ReConnectionHelper> reconnection_;
    std::unique_ptr<WaitingNotice> notice_;
    std::shared_ptr<RegistrationConnectionState> registration_;
    std::shared_ptr<MergeConnectionState> merge_;
    std::optional<Waiting> waiting_;
    std::optional<std::int64_t> pausedSince_;
    bool hasLoggedOnce_ = false;
    bool isProbing_ = false;
    bool isCheckingMaintenance_ = false;
    bool wasRefused_ = false;  ///< since the last login
    bool isRenewalTried_ = false;
    int question_ = 0;  ///< counts those whether to try again: only the newest answer counts
};

}  // namespace KestrowLib
