/*
 * Declares what the connection service needs of the multiplayer client, and the class that does it
 * by way of one injected transport. That class keeps no state of its own: whether there is a line
 * or a login is asked of the transport at each call.
 */
#pragma once

#include <string>

#include "client/base/core/ioc/service_bridge.h"
#include "client/servers/net/transport/i_game_server_transport.h"

namespace KestrowLib {

/// What the connection service asks of the multiplayer client.
class IGameServerClientConnection : public IOC::IService {
public:
    /// False when it can't even begin.
    virtual bool Connect(const std::string& host, int port) = 0;
    virtual void Disconnect() = 0;
    /// Both are false when nothing was sent.
    virtual bool SendLogin(const std::string& username, const std::string& password, const std::string& zone,
                           const engine::GameServerObject& parameters) = 0;
    virtual bool SendLogout() = 0;
    // Can be true while IsLogged is false; the connection service calls that state CONNECTED, and
    // only then sends a login.
    virtual bool IsConnected() = 0;
    virtual bool IsLogged() = 0;
};

class BaseGameServerClientService : public IGameServerClientConnection {
public:
    static void Describe(engine::ClassBuilder<BaseGameServerClientService>& type);

    bool Connect(const std::string& host, int port) override;
    // Unlike Connect it catches nothing, so an exception of the client reaches the caller.
    void Disconnect() override { gameServerTransport_->Client().Disconnect(); }
    bool SendLogin(const std::string& username, const std::string& password, const std::string& zone,
                   const engine::GameServerObject& parameters) override;
    bool SendLogout() override { return gameServerTransport_->SendExtensionRequest(engine::LogoutRequest()); }
    bool IsConnected() override { return gameServerTransport_->IsConnected(); }
    bool IsLogged() override { return gameServerTransport_->IsLoggedIn(); }

private:
    // Filled by injection, see Describe; no other method may be called before that.
    IOC::ServiceBridge<IGameServerTransport> gameServerTransport_;
};

}  // namespace KestrowLib
