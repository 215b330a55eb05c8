#pragma once

#include <optional>

#include "client/core/events/app_events.h"
#include "client/core/ioc/service_bridge.h"
#include "client/core/neighbours/i_game_controller.h"
#include "client/core/react/i_signal_bus.h"
#include "client/match/requests/i_game_room_requests.h"
#include "client/net/connection/i_game_server_connection.h"
#include "client/net/facade/i_game_server_client.h"
#include "client/net/facade/kill_connection_signal.h"
#include "client/net/users/local_player.h"
#include "client/settings/server/server_settings_manager.h"
#include "client/shell/guest_account.h"
#include "client/shell/start_signals.h"

namespace TandrelRudivirod::Application {

/// Gets the server's settings, then signs the player in as a guest, and again whenever the connection is lost; sits
/// them down at the table that they choose. Its progress is told to the start screen.
class IGuestSession : public KestrowLib::IOC::IService {
public:
    virtual void Start() = 0;
    /// Tells how far it has come, for a screen that was not there when it happened.
    virtual void Announce() = 0;
};

/// While only guests play it is also what the network layer asks what to do about a server that stays silent.
class GuestSession : public IGuestSession, public KestrowLib::IGameController {
public:
    static void Describe(engine::ClassBuilder<GuestSession>& type);

    void Start() override;
    void Announce() override { signals_->Publish(state_); }

    void HintConnectionLost() override;

private:
    void Begin();
    engine::Task<> Connect();
    void OnConnected(const std::optional<KestrowLib::RequestError>& error);
    void OnLoggedIn(const std::optional<KestrowLib::RequestError>& error);
    void OnLost();
    void OnRetry();
    void OnResumed();
    void OnPingPong();
    void OnTravelComplete(const std::string&, const std::string&) { isPingAwaited_ = false; }
    void OnPause(const KestrowLib::Events::AppLifeCyclePauseEvent& event);
    void Tell(float progress, const std::string& problem = {});
    void TryLater();
    void OnKillConnection(const KestrowLib::KillConnectionSignal&) { server_->GetClientInstance().Disconnect(); }
    void OnTableChosen(const Presentation::TableChosenSignal& signal);
    engine::Task<> Play(std::string mode, std::string table);

    KestrowLib::IOC::ServiceBridge<Kestrow::SDK::React::ISignalBus> signals_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::Settings::IServerSettingsManager> settings_;
    KestrowLib::IOC::ServiceBridge<IGuestAccount> account_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::IGameServerConnection> connection_;
    KestrowLib::IOC::ServiceBridge<KestrowLib::IGameServerClient> server_;
    KestrowLib::IOC::ServiceBridge<Domain::Requests::IPlayGameRequest> play_;
    std::shared_ptr<KestrowLib::LocalPlayer> player_;
    Presentation::StartProgressSignal state_;
    bool isStarted_ = false;
    bool hasAccount_ = false;     ///< at the backend; guests who are let in by name have none
    bool isAnnounced_ = false;    ///< the first login of this run
    bool isPingAwaited_ = false;  ///< since a pause, as long as the scene of before it is there
};

}  // namespace TandrelRudivirod::Application
