#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/base/core/behaviour/update_service.h"
#include "client/base/core/ioc/service_bridge.h"
#include "client/servers/net/transport/game_server_clock.h"
#include "client/servers/net/transport/i_game_server_transport.h"
#include "client/servers/net/transport/i_multiplayer_client_service.h"
#include "client/servers/net/transport/server_command_queue.h"

namespace KestrowLib {

/// The transport of the game. The multiplayer client hands over its events in the fixed step; they become commands,
/// which reach their listeners in the frame pass. When the server stops answering pings, the app controller hears that
/// the connection may be lost.
class BaseGameServerTransport : public IGameServerTransport, public IOC::IPostInjectionHook {
public:
    static void Describe(engine::ClassBuilder<BaseGameServerTransport>& type);
    void PostInjection() override;

    engine::IMultiplayerClient& Client() override { return *client_; }
    void Reset() override;
    void Shutdown() override;
    /// Also while the line is mended: another login would end the session that it mends.
    bool IsPauseInProgress() const override { return isPauseInProgress_ || isLineMending_; }
    void SetIsPauseInProgress(bool isInProgress) override;
    Kestrow::SDK::React::Event<>& OnHighLag() override { return onHighLag_; }
    /// Of the last ping, in milliseconds. Known only while somebody listens to OnHighLag.
    std::int32_t LagValue() const { return lagValue_; }

    void RegisterServerListener(const engine::Tracked& listener, const std::string& eventName,
                                ServerCommandHandler handler) override;
    void SubscribeToServerExtension(const engine::Tracked& listener, const std::string& name,
                                    ServerExtensionHandler handler) override;
    void UnregisterServerListener(const engine::Tracked& listener) override;
    void UnregisterServerListener(const engine::Tracked& listener, const std::string& eventName) override;
    /// As if it had been received now.
    void AddServerCommand(ServerCommand command) { commands_.Add(std::move(command)); }

    /// Also writes the request to the log.
    static engine::ExtensionRequest CreateExtensionRequest(const std::string& cmd,
                                                           const engine::GameServerObject& parameters,
                                                           engine::GameServerRoomPtr room = nullptr,
                                                           bool useUdp = false);
    bool SendExtensionRequest(const engine::MultiplayerRequest& request) override;
    bool SendExtensionRequest(const std::string& cmd, const engine::GameServerObject& parameters) override;
    bool SendRoomExtensionRequest(const std::string& cmd, const engine::GameServerObject& parameters) override;
    bool AddHandler(const std::string& cmd, ExtensionRequestCallback callback) override;
    bool AddHandler(const std::string& cmd, std::int32_t roomId, ExtensionRequestCallback callback) override;
    void RequestRoomJoin(const std::string& roomName, const std::string& password) override;
    void RequestRoomJoinAsSpectator(const std::string& roomName, const std::string& password) override;

    void RegisterServerCommands() override;
    void RegisterService(IGameServerService& service) override { services_.emplace_back(&service); }

    const GameServerClock& Clock() const { return clock_; }
    void OnLoginRequest() override { clock_.OnLoginSent(); }
    std::int64_t TimeOffset() const override { return clock_.TimeOffset(); }
    float TimeOffsetSeconds() const override { return float(clock_.TimeOffset()) / 1000; }
    std::int64_t ConvertToLocalTimeInMiliSeconds(std::int64_t date) const override {
        return date + clock_.ServerClockOffset();
    }

    std::int64_t GetPlayerKestrowId() const override;
    std::string GetPlayerNickName() const override;
    std::string GetPlayerName() override;
    std::int64_t GetKestrowId(std::int32_t playerId) override;
    std::int64_t GetKestrowId(const engine::GameServerUserPtr& user) const override;
    bool HasEnoughCurrency(CurrencyType currency, std::int64_t amount) const override;
    std::int64_t CurrencyAmount(CurrencyType currency) const override;
    std::shared_ptr<IGameMode> GetGameMode(std::int32_t id) const override;

private:
    /// A request that waits for the connection to come back.
    struct HeldRequest {
        engine::MultiplayerRequest request;
        std::uint64_t handler;  ///< see ServerCommandQueue::AddRequest; 0 when nobody waits for the answer
    };

    void CreateClient();
    void OnFixedUpdate(float delta);
    void OnUpdate(float delta);
    void WatchLag();

    void OnClientEvent(const engine::MultiplayerEventPtr& event);
    void OnConnection(const engine::MultiplayerEvent& event);
    void OnConnectionLost(const engine::MultiplayerEvent& event);
    void OnConnectionRetry(const engine::MultiplayerEvent& event);
    void OnConnectionResume(const engine::MultiplayerEvent& event);
    void OnLogin(const engine::MultiplayerEvent& event);
    void OnLoginError(const engine::MultiplayerEvent& event);
    void OnPingPong(const engine::MultiplayerEvent& event);
    void OnUserVariablesUpdate(const engine::MultiplayerEvent& event);

    std::uint64_t FindHandler(const engine::MultiplayerRequest& request) const;
    void ProcessPendingPausedRequests();
    void ForgetPausedRequests();
    void SendRoomRequest(const std::string& cmd, const std::string& roomName, const std::string& password);

    void OnReceivedLobbyPong(const ServerCommand& command);
    void OnReceivedTimeServer(const ServerCommand& command);
    void OnReceivedLobbyBenefits(const engine::GameServerObject& parameters);

    IOC::ServiceBridge<Kestrow::SDK::Services::Time::IUpdateService> updates_;
    IOC::ServiceBridge<IMultiplayerClientService> clients_;

    std::shared_ptr<engine::IMultiplayerClient> client_;
    ServerCommandQueue commands_;
    std::vector<HeldRequest> pendingPausedRequests_;
    std::vector<engine::Ref<IGameServerService>> services_;
    GameServerClock clock_;
    bool hasProcessedEvents_ = false;  ///< in the present frame
    bool isPauseInProgress_ = false;
    bool isLineMending_ = false;
    bool userVariablesInitialized_ = false;
    std::string userName_;  ///< of the last login

    Kestrow::SDK::React::Event<> onHighLag_;
    std::int32_t lagValue_ = 0;
    double lastPingPongTime_ = 0;  ///< of the last sign of life, in game time
};

}  // namespace KestrowLib
