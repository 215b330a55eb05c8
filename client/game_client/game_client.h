#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "client/core/behaviour/persistent_singleton.h"
#include "client/core/ioc/service_bridge.h"
#include "client/core/neighbours/i_game_client.h"
#include "client/game_client/game_modes.h"
#include "client/game_client/player.h"
#include "client/game_client/room_requests.h"
#include "client/net/connection/i_game_server_connection.h"
#include "client/net/facade/i_game_server_client.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

struct SyncCompleteEvent;

/// The game's side of the game server, for the whole run: follows connections and logins, keeps who the player is and
/// what the login said, and asks the lobby once a minute for a sign of life and for the time.
///   if (GameClient* client = GameClient::Get()) client->Player().OnUserVariablesUpdated.AddListener<…>(this);
/// What screens ask of the server stands in files of its own, as GameRequests and RoomRequests; what the server says of
/// the room as RoomInfo. Folders that come before this one reach it as IGameClient and
/// ILobbyClient. One of the objects that the entry scene keeps is it; there is none before.
class GameClient : public PersistentSingleton<GameClient, ShowInHierarchyNoSpawn>,
                   public IGameClient,
                   public ILobbyClient {
public:
    static void Describe(engine::ClassBuilder<GameClient>& type);

    /// None before the entry scene, and while the program ends.
    static GameClient* Get() { return Instance(); }

    KestrowLib::Player& Player() { return player_; }
    const KestrowLib::Player& Player() const { return player_; }

    /// The modes that the game can be played in.
    GameModes& Modes() const { return *modes_; }
    /// The ways into a match.
    RoomRequests& Rooms() const { return *rooms_; }

    // What the login said. Until then it is what the project settings say.

    std::int32_t MaxRounds = 0, MaxPointsRounds = 0;
    std::int32_t InitialCoins = 0;  ///< of a new player
    bool FreePairsGame = false, FreeFastGame = false, FreePrivateGame = false;

    // Kept for the screens

    bool dailyBonusShowed = false, dailyBonusOpen = false;

    Kestrow::SDK::React::Event<> OnRequestRepeat;
    Kestrow::SDK::React::Event<int> OnFriendsInvited;  ///< how many
    Kestrow::SDK::React::Event<> OnPopupCurrencyAddedOpened;

    /// Has the game server read the player anew. Not twice at a time; during a travel it waits until that has ended.
    void Reconnect() override;
    void ProcessPendingReconnect() override;
    bool IsReconnecting() const;

    /// The time on the game server's clock, in milliseconds since 1970, UTC. Countdowns go by it.
    std::int64_t AdjustedServerTime() const;
    /// A time stamp of the server in seconds as this device's clock shows it.
    std::int32_t GetOffsetedTimeSpanInSeconds(float seconds) const;
    void RequestServerTimeUpdate();

    /// What campaigns are told of this client.
    virtual engine::Table GameDefaultClientData() const;

    // The groups of rooms of which the server tells without the player being there.

    bool RequestSubscribeGroup(const std::string& group);
    bool RequestUnsubscribeGroup(const std::string& group);

    // IGameClient

    UserVariables* PlayerVariables() const override { return &player_.UserVariables; }
    std::int64_t GetPlayerKestrowId() const override { return server_->GetKestrowId(MySelf()); }
    std::string GetPlayerName() const override;
    bool IsPlayerAdmin() const override { return server_->IsPlayerAdmin(); }
    bool LiveBased() const override { return isLiveBased_; }
    std::int32_t IdVideoGame() const override;
    std::string GameVersionLabel() const override;
    bool IsInReviewMode() const override;
    std::shared_ptr<engine::GameServerUser> MySelf() const override { return server_->GetPlayerClientUser(); }

    std::shared_ptr<engine::GameServerUser> GetUserById(std::int32_t playerId) const override;
    std::string GetNickname(std::int32_t playerId) const override;
    std::int64_t GetKestrowId(std::int32_t playerId) const override { return server_->GetKestrowId(playerId); }
    void SetCachedKestrowId(std::int32_t playerId, std::int64_t kestrowId, const std::string& nickname);
    std::int64_t GetCachedKestrowId(std::int32_t playerId) const override;
    std::string GetCachedKestrowNick(std::int32_t playerId) const;
    void ClearKestrowIdCache() override;
    void RequestUserVariables(std::int64_t kestrowId) override;
    void RequestUserProfile(std::int64_t kestrowId) override;

    std::shared_ptr<IGameMode> GetGameMode(std::int32_t id) const override { return modes_->GetGameMode(id); }
    std::string GameSceneName() const override;

    bool IsTheoreticallyConnected() const override { return isTheoreticallyConnected_; }
    std::int64_t TimeOffset() const override { return server_->TimeOffset(); }
    std::int64_t LastPingSendedTime() const override { return lastPingSendedTime_; }
    void RequestClientReady() override;

    bool NotifyVariablesUpdated() const override { return player_.NotifyVariablesUpdated(); }
    void DisableNotifications() override { player_.DisableNotifications(); }
    void EnableNotifications(bool force, bool animate, bool particles) override {
        player_.EnableNotifications(force, animate, particles);
    }

    // ILobbyClient

    void RequestPlayNow() override { rooms_->RequestPlayNow(); }
    void RequestDeepLinkPromo() override;
    void PutDeepLinkFriendLink() override;
    std::int64_t GetZirerurTipPrice() const override;
    void VurodizIrid() override;
    void RequestIncreaseBet(std::int64_t coins) override;
    void RequestIncreaseBetResponse(bool accepts) override;
    void RequestManualAbsent(bool absent) override;
    void RequestExitRoom(bool notPlaying) override;
    void RequestRepeat() override { rooms_->RequestRepeat(); }
    void RequestDoubleOrNothingStatus() override;
    void RequestBasicVariables(std::int64_t kestrowId) override;
    std::int64_t MinCoinsGame() const override { return minCoinsGame_; }
    bool IsOptionFree(const std::string& equipment) const override;
    std::int32_t RoundsOfAGame() const override { return MaxRounds; }

protected:
    void OnAwake() override;
    void RegisterServerCommands() override { server_->RegisterServerCommands(); }
    void OnShutdown() override;

    /// The player's settings have come from the backend.
    virtual void UserSettingsCompleteSync() {}

private:
    static constexpr const char* ChatGroup = "chats";
    static constexpr const char* MetPlayersKey = "game.players.cache";

    void OnConnection(const ServerCommand& command);
    void OnConnectionRetry(const ServerCommand&) { isTheoreticallyConnected_ = false; }
    void OnConnectionResume(const ServerCommand&) { isTheoreticallyConnected_ = true; }
    void OnConnectionLost(const ServerCommand&);
    void OnLogin(const ServerCommand& command);
    void ReadLogin(const engine::GameServerObject& data);
    void OnLogout(const ServerCommand&);
    void OnRoomJoin(const ServerCommand& command);
    void OnUserExitRoom(const ServerCommand& command);
    void OnUserVariablesUpdate(const ServerCommand& command);
    void OnExtensionResponse(const ServerCommand& command);
    void OnSettingsSynced(const SyncCompleteEvent& event);
    void OnLoginCompleted();
    void OnLogoutCompleted() { dailyBonusShowed = false; }
    void OnAccountChanged();

    engine::Task<> KeepInTouch(engine::CancellationToken connection);
    void SendLobbyPing();

    IOC::ServiceBridge<IGameServerClient> server_;
    IOC::ServiceBridge<IGameServerConnection> connection_;
    std::shared_ptr<GameModes> modes_;
    std::shared_ptr<RoomRequests> rooms_;

    mutable KestrowLib::Player player_;
    engine::Table metPlayers_;  ///< accounts and names by their numbers at the game server
    engine::CancellationSource pings_;
    std::int64_t lastPingSendedTime_ = 0;
    bool isTheoreticallyConnected_ = false;
    bool isReconnectPending_ = false;
    bool isLiveBased_ = false;
    std::int32_t minCoinsGame_ = 5000;
};

}  // namespace KestrowLib
