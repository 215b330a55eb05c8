/*
 * Opens the connection and sends the login through the injected transport, and turns an engine
 * exception on connecting into a plain false.
 */
#include "client/servers/net/connection/base_game_server_client_service.h"

#include "client/base/core/diagnostics/core_logger.h"

namespace KestrowLib {

void BaseGameServerClientService::Describe(engine::ClassBuilder<BaseGameServerClientService>& type) {
    type.Implements<IGameServerClientConnection>().Inject(&BaseGameServerClientService::gameServerTransport_);
}

bool BaseGameServerClientService::Connect(const std::string& host, int port) {
    try {
        gameServerTransport_->Client().Connect(host, port);
        // Only says that the attempt has begun; how it ends is told later by the "connection"
        // event.
        return true;
    } catch (const engine::EngineException& e) {
        Kestrow::SDK::Diagnostics::CoreLogger::GameServer().Error()(
            "The connection failed, resetting the client. Exception: {0}", e);
        gameServerTransport_->Reset();
        return false;
    }
}

bool BaseGameServerClientService::SendLogin(const std::string& username, const std::string& password,
                                            const std::string& zone, const engine::GameServerObject& parameters) {
    // Comes before the sending, so the transport has heard of the login even when the request then
    // fails.
    gameServerTransport_->OnLoginRequest();
    return gameServerTransport_->SendExtensionRequest(engine::LoginRequest{username, password, zone, parameters});
}

}  // namespace KestrowLib
