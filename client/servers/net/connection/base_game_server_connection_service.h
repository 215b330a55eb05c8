#pragma once

#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/neighbours/i_connection_data_provider.h"
#include "client/servers/net/connection/base_game_server_client_service.h"
#include "client/servers/net/connection/i_game_server_connection.h"
#include "client/servers/net/facade/i_game_server_client.h"

namespace KestrowLib {

enum class GameServerConnectionState { CONNECTED, DISCONNECTED, LOGGED };

class BaseGameServerConnectionService : public IGameServerConnection, public IOC::IPostInjectionHook {
public:
    static void Describe(engine::ClassBuilder<BaseGameServerConnectionService>& type);
    void PostInjection() override;

    void Init(std::int32_t gameVersion) override { gameVersion_ = gameVersion; }
    void Connect(OnCompleted onCompleted) override;
    void Login(OnCompleted onCompleted) override;
    void Logout(OnCompleted onCompleted) override;
    void Disconnect(OnCompleted onCompleted) override;

    GameServerConnectionState GetConnectionState();
    bool IsConnected() override { return GetConnectionState() == GameServerConnectionState::CONNECTED; }
    bool IsConnectedAndLoggedIn() override { return GetConnectionState() == GameServerConnectionState::LOGGED; }

private:
    bool SendLogin();
    engine::GameServerObject LoginParameters() const;

    void OnConnection(const ServerCommand& command);
    void OnConnectionLost(const ServerCommand& command);
    void OnConnectionRetry(const ServerCommand&) { OnConnectionRetryEvent.InvokeSafe(); }
    void OnConnectionResume(const ServerCommand&) { OnConnectionResumeEvent.InvokeSafe(); }
    void OnUserVariables(const ServerCommand& command);
    void OnLoginError(const ServerCommand& command);
    void OnLogout(const ServerCommand& command);
    void OnPingPong(const ServerCommand& command);
    void OnLobbyPong(const ServerCommand&) { RefreshSession(); }

    void TellLinkAgain();
    void FinishDisconnect();
    void FinishLogout();
    void RefreshSession();

    IOC::ServiceBridge<IGameServerClientConnection> gameServerConnection_;
    IOC::ServiceBridge<IGameServerClient> gameServerClient_;
    IOC::ServiceBridge<IConnectionDataProvider> connectionDataProvider_;

    std::int32_t gameVersion_ = 0;
    bool tellsLink_ = false;  ///< the login that is on its way
    int pongsAccToRefreshSessionExpiration_ = 0;
    OnCompleted onConnectionComplete_;
    OnCompleted onLoginComplete_;
    OnCompleted onLogoutComplete_;
    OnCompleted onDisconnectionComplete_;
};

}  // namespace KestrowLib
