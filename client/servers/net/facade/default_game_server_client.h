#pragma once

#include "client/base/core/ioc/service_bridge.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/servers/net/transport/i_game_server_transport.h"

namespace KestrowLib {

/// Stands in front of the transport, so that the game depends on neither it nor its interface.
class DefaultGameServerClient : public IGameServerClient {
public:
    static void Describe(engine::ClassBuilder<DefaultGameServerClient>& type);

    void SendRequest(const std::string& cmd, const Params& parameters, ExtensionRequestCallback callback) override;
    void SendRoomRequest(const std::string& cmd, const Params& parameters, ExtensionRequestCallback callback) override;
    bool SendRequest(const std::string& cmd, const Params& parameters) override {
        return transport_->SendExtensionRequest(cmd, parameters);
    }
    bool SendRoomRequest(const std::string& cmd, const Params& parameters) override {
        return transport_->SendRoomExtensionRequest(cmd, parameters);
    }
    bool SendRequest(const engine::MultiplayerRequest& request) override {
        return transport_->SendExtensionRequest(request);
    }

    void SubscribeToServerEvent(const engine::Tracked& listener, const std::string& name,
                                ServerCommandHandler handler) override {
        transport_->RegisterServerListener(listener, name, std::move(handler));
    }
    void UnsubscribeFromServerEvent(const engine::Tracked& listener) override {
        transport_->UnregisterServerListener(listener);
    }
    void UnsubscribeFromServerEvent(const engine::Tracked& listener, const std::string& name) override {
        transport_->UnregisterServerListener(listener, name);
    }
    void RegisterServerCommands() override { transport_->RegisterServerCommands(); }

    void RequestRoomJoin(const std::string& roomName, const std::string& password) override {
        transport_->RequestRoomJoin(roomName, password);
    }
    void RequestRoomJoinAsSpectator(const std::string& roomName, const std::string& password) override {
        transport_->RequestRoomJoinAsSpectator(roomName, password);
    }

    std::int64_t GetPlayerKestrowId() override { return transport_->GetPlayerKestrowId(); }
    std::string GetPlayerNickName() override { return transport_->GetPlayerNickName(); }
    std::string GetPlayerName() override { return transport_->GetPlayerName(); }
    std::int64_t GetKestrowId(std::int32_t playerId) override { return transport_->GetKestrowId(playerId); }
    std::int64_t GetKestrowId(const engine::GameServerUserPtr& user) override { return transport_->GetKestrowId(user); }
    std::shared_ptr<IGameMode> GetGameMode(std::int32_t id) override { return transport_->GetGameMode(id); }

    std::int64_t TimeOffset() override { return transport_->TimeOffset(); }
    float TimeOffsetSeconds() override { return transport_->TimeOffsetSeconds(); }
    std::int64_t ConvertToLocalTimeInMiliSeconds(std::int64_t date) override {
        return transport_->ConvertToLocalTimeInMiliSeconds(date);
    }

    bool IsPauseInProgress() override { return transport_->IsPauseInProgress(); }
    void SetIsPauseInProgress(bool isInProgress) override { transport_->SetIsPauseInProgress(isInProgress); }
    engine::IMultiplayerClient& GetClientInstance() override { return transport_->Client(); }
    void Shutdown() override { transport_->Shutdown(); }

private:
    IOC::ServiceBridge<IGameServerTransport> transport_;
};

}  // namespace KestrowLib
