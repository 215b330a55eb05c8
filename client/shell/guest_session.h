#pragma once

#include <optional>

#include "client/core/ioc/service_bridge.h"
#include "client/core/neighbours/i_connection_issue_notifier.h"
#include "client/core/neighbours/i_connection_state_service.h"
#include "client/core/react/i_signal_bus.h"
#include "client/net/connection/i_game_server_connection.h"
#include "client/net/facade/i_game_server_client.h"
#include "client/net/facade/kill_connection_signal.h"
#include "client/net/users/local_player.h"
#include "client/shell/guest_account.h"

namespace TandrelRudivirod::Application {

/// The player's way to the game server while only guests play: signs them in, and again whenever the connection is
/// lost. A device that no guest has played on asks for a login first.
class GuestSession : public KestrowLib::IConnectionStateService {
public:
    static void Describe(engine::ClassBuilder<GuestSession>& type);

    void Initialize() override;
    void OnReceivedGlobalProperties() override;
    void Login(KestrowLib::LoginPlatform platform) override;
    void OnPause(bool paused) override;
    void CheckMaintenance() override;
    void ForceDisconnect() override { server_->GetClientInstance().Disconnect(); }

private:
    using Error = std::optional<KestrowLib::RequestError>;

    engine::Task<> AnnounceStart();
    /// Unless it is done, or under way.
    void TryNow();
    engine::Task<> Connect();
    void OnConnected(const Error& error);
    void OnLoggedIn(const Error& error);
    /// The first login is the player's matter; later ones are tried until one works.
    void OnFailed(KestrowLib::RequestErrorCode code);
    void TryLater();
    void OnLost();
    void OnRetry();
    void OnResumed();
    void OnPingPong();
    void OnTravelComplete(const std::string&, const std::string&) { isPingAwaited_ = false; }
    void OnKillConnection(const KestrowLib::KillConnectionSignal&) { ForceDisconnect(); }

    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::React::ISignalBus> signals_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::IConnectionIssueNotifier> issues_;
    KestrowLib::IOC::ServiceBridge<IGuestAccount> account_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::IGameServerConnection> connection_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::IGameServerClient> server_;
    std::shared_ptr<KestrowLib::LocalPlayer> player_;
    bool isStarted_ = false;
    bool isConnecting_ = false;
    bool hasAccount_ = false;     ///< the backend knows the guest, and has told the game server
    bool wasLoggedIn_ = false;    ///< in this run
    bool isPingAwaited_ = false;  ///< since a pause, as long as the scene of before it is there
};

}  // namespace TandrelRudivirod::Application
