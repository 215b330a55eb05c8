#pragma once

#include "client/core/events/app_events.h"
#include "client/core/ioc/service_bridge.h"
#include "client/core/neighbours/i_game_client.h"
#include "client/core/neighbours/i_project_settings.h"
#include "client/net/connection/i_game_server_connection.h"
#include "client/net/facade/i_game_server_client.h"
#include "client/net/users/range_info.h"
#include "client/net/users/user_variables.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// The player on this device, as the game server tells them: who they are, what they own and how far they have come.
/// While they are connected it asks the lobby once a minute for a sign of life and for the time.
class LocalPlayer : public IGameClient {
public:
    static void Describe(engine::ClassBuilder<LocalPlayer>& type);

    /// From now on it is the current game client.
    void Start();

    UserVariables* PlayerVariables() const override { return &variables_; }
    /// From the lowest to the highest; the player's variables say which one they are in.
    const std::vector<RangeInfo>& LoyaltyRanges() const { return loyaltyRanges_; }
    const std::vector<RangeInfo>& StatusRanges() const { return statusRanges_; }
    std::int64_t GetPlayerKestrowId() const override { return server_->GetKestrowId(MySelf()); }
    std::string GetPlayerName() const override;
    bool IsPlayerAdmin() const override { return server_->IsPlayerAdmin(); }
    bool LiveBased() const override { return isLiveBased_; }
    std::int32_t IdVideoGame() const override { return IProjectSettings::Current().GetGameId(); }
    std::string GameVersionLabel() const override { return IProjectSettings::Current().GetGameVersionLabel(); }
    std::shared_ptr<engine::GameServerUser> MySelf() const override { return server_->GetPlayerClientUser(); }

    std::shared_ptr<engine::GameServerUser> GetUserById(std::int32_t playerId) const override;
    std::string GetNickname(std::int32_t playerId) const override;
    std::int64_t GetKestrowId(std::int32_t playerId) const override { return server_->GetKestrowId(playerId); }
    void RequestUserVariables(std::int64_t kestrowId) override;
    void RequestClientReady() override { server_->SendRequest("lobby.clientready", {}); }

    bool IsTheoreticallyConnected() const override { return connection_->IsConnectedAndLoggedIn(); }
    std::int64_t TimeOffset() const override { return server_->TimeOffset(); }
    std::int64_t LastPingSendedTime() const override { return lastPingSendedTime_; }

private:
    void OnConnection(const ServerCommand& command);
    void OnLogin(const ServerCommand& command);
    void OnLogout(const ServerCommand&) { variables_.EmptyUser(); }
    void OnUserVariablesUpdate(const ServerCommand& command);
    void OnExtensionResponse(const ServerCommand& command);
    void OnProfile(const engine::GameServerObject& profile);
    void OnRanges(const engine::GameServerObject& ranges);
    void OnTravelComplete(const std::string&, const std::string&) { server_->RegisterServerCommands(); }
    void OnQuit(const Events::AppLifeCycleShutdownEvent&) { server_->Shutdown(); }
    void SwitchTo(std::int64_t account);
    engine::Task<> KeepInTouch(engine::CancellationToken connection);
    void SendLobbyPing();

    IOC::ServiceBridge<IGameServerClient> server_;
    IOC::ServiceBridge<IGameServerConnection> connection_;
    mutable UserVariables variables_;
    std::int64_t account_ = 0;  ///< that they are of, also after a logout
    std::vector<RangeInfo> loyaltyRanges_, statusRanges_;
    engine::CancellationSource pings_;
    std::int64_t lastPingSendedTime_ = 0;
    bool isLiveBased_ = false;
};

}  // namespace KestrowLib
