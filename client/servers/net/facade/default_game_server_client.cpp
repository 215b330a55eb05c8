#include "client/servers/net/facade/default_game_server_client.h"

namespace KestrowLib {

void DefaultGameServerClient::Describe(engine::ClassBuilder<DefaultGameServerClient>& type) {
    type.Implements<IGameServerClient>().Inject(&DefaultGameServerClient::transport_);
}

void DefaultGameServerClient::SendRequest(const std::string& cmd, const Params& parameters,
                                          ExtensionRequestCallback callback) {
    if (transport_->AddHandler(cmd, std::move(callback))) transport_->SendExtensionRequest(cmd, parameters);
}

void DefaultGameServerClient::SendRoomRequest(const std::string& cmd, const Params& parameters,
                                              ExtensionRequestCallback callback) {
    const auto room = GetLastJoinedRoom();
    if (!room || !transport_->AddHandler(cmd, room->id, std::move(callback))) return;
    transport_->SendRoomExtensionRequest(cmd, parameters);
}

}  // namespace KestrowLib
