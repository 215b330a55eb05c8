#pragma once

#include <cstdint>
#include <limits>
#include <map>
#include <string>
#include <vector>

#include "client/base/core/behaviour/persistent_singleton.h"
#include "client/base/core/behaviour/update_handlers.h"
#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/neighbours/i_chat_service.h"
#include "client/base/core/neighbours/i_game_client.h"
#include "client/features/game_client/admin_commands.h"
#include "client/features/game_client/admin_tools.h"
#include "client/features/game_client/game_features.h"
#include "client/features/game_client/game_modes.h"
#include "client/features/game_client/player.h"
#include "client/features/game_client/room_requests.h"
#include "client/features/goods/records/older_item.h"
#include "client/servers/net/connection/i_game_server_connection.h"
#include "client/servers/net/facade/i_game_server_client.h"
#include "client/shell/neighbours/i_lobby_client.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

class Gift;
struct FastPromoResponse;
struct SyncCompleteEvent;

/// The game's side of the game server, for the whole run: follows connections and logins, keeps who the player is and
/// what the login said, and asks the lobby once a minute for a sign of life and for the time.
///   if (GameClient* client = GameClient::Get()) client->Player().OnFriendsUpdated.AddListener<…>(this);
/// What screens ask of the server stands in files of its own, as GameRequests and RoomRequests; what the server says of
/// the room as RoomInfo. Folders that come before this one reach it as IGameClient and ILobbyClient. One of the objects
/// that the entry scene keeps is it; there is none before.
class GameClient : public PersistentSingleton<GameClient, ShowInHierarchyNoSpawn>,
                   public GameFeatures,
                   public IGameClient,
                   public ILobbyClient,
                   public IUpdateHandler {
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
    /// For administrators: what they switch on here, and what they want the game to do.
    AdminTools& Admin() { return adminTools_; }
    AdminCommands& Commands() { return adminCommands_; }

    // What the login said. Until then it is what the project settings say.

    std::int32_t MaxRounds = 0, MaxPointsRounds = 0;
    std::int32_t InitialCoins = 0;  ///< of a new player
    bool FreePairsGame = false, FreeFastGame = false, FreePrivateGame = false;

    // Kept for the screens

    bool dailyBonusShowed = false, dailyBonusOpen = false;

    Kestrow::SDK::React::Event<> OnRequestRepeat;
    Kestrow::SDK::React::Event<int> OnFriendsInvited;  ///< how many
    Kestrow::SDK::React::Event<> OnPopupCurrencyAddedOpened;

    /// What the store sells, by sorts of equipment such as "lobby.private.game", as far as somebody has asked for it.
    std::map<std::string, std::vector<Item>> ItemsByEquipmentType;
    bool HasItemsByEquipmentType(const std::string& equipmentType) const;

    /// A benefit of the player, by its key or its kind; none when they haven't got it.
    template <class Description>
    const ServerObject* FindBenefit(const Description& description) const {
        return player_.FindBenefit(description);
    }
    template <class Description>
    bool HasBenefit(const Description& description) const {
        return FindBenefit(description);
    }

    // What campaigns and profiles may ask of a game. This one has no lives, no cards, no help in matches.

    virtual void OpenPopupFreeLives() {}
    virtual void OpenPlayNow() {}
    virtual void ToggleGameAssist() {}
    virtual void RequestOpenIOSRatings() {}
    virtual void RequestGiveCard(std::int64_t /*kestrowId*/) {}
    virtual void ProcessCommand(const std::string& /*name*/, const engine::Table& /*content*/) {}
    virtual void ProcessNativeCommand(const std::string& /*name*/, const engine::Table& /*content*/) {}
    /// For a daily mission that is given up.
    virtual engine::Table GetMissionsClientData() const { return {}; }

    // What the player is shown, see also IGameClient.

    void OpenPopupCurrencyAdded(CurrencyType currency, std::int64_t amount) override;
    void PopupCurrencyAddedNotify() { OnPopupCurrencyAddedOpened.InvokeSafe(); }
    virtual void OpenPopupFreeCoins();
    /// Presents wait for the player: the last of them is offered, but in no match.
    virtual void OnGiftsReceived(const std::vector<std::shared_ptr<Gift>>& pending);
    /// The way to the game, for friends.
    virtual void ShareGame();
    void RequestMiniGameQuiz();
    /// Friends, and those whom the player doesn't want to hear of.
    virtual void RequestLobbyListFriends();

    // The chat, as IChatService tells it.

    static IChatService& ChatClientEntity() { return IChatService::Current(); }
    bool ChatSubscribed() const { return ChatClientEntity().ChatSubscribed(); }
    bool IsChatEnabled() const { return ChatClientEntity().IsChatEnabled(); }
    void SetIsChatEnabled(bool isEnabled) { ChatClientEntity().SetIsChatEnabled(isEnabled); }
    void SendChatMessage(const std::string& message, const engine::Table& meta = {}) {
        ChatClientEntity().SendChatMessage(message, meta);
    }
    void StartPrivateChat(std::int64_t receiver) { ChatClientEntity().StartPrivateChat(receiver); }
    void StopPrivateChat() { ChatClientEntity().StopPrivateChat(); }
    void RequestPrivateChat() { ChatClientEntity().RequestPrivateChat(); }
    void RequestPrivateChatHistory(std::int32_t limit, std::int64_t from, std::int64_t until) {
        ChatClientEntity().RequestPrivateChatHistory(limit, from, until, true);
    }
    void OnChatSystemMessage(const Kestrow::SDK::Services::Chat::GenericSystemMessage& message) {
        ChatClientEntity().OnChatSystemMessage(message);
    }
    void OnChatTutorialMessage(std::int64_t userId, const std::string& userName, const std::string& message) {
        ChatClientEntity().OnChatTutorialMessage(userId, userName, message);
    }
    bool RequestSubscribeChat() { return RequestSubscribeGroup(ChatGroup); }
    bool RequestUnsubscribeChat() { return RequestUnsubscribeGroup(ChatGroup); }

    /// Has the game server read the player anew. Not twice at a time; it waits until a travel has ended, and until a
    /// broken line is mended.
    void Reconnect() override;
    void ProcessPendingReconnect() override;
    bool IsReconnecting() const;
    /// Drops the line, to see what the game makes of it.
    void KillConnection() { server_->GetClientInstance().Disconnect(); }

    /// The time on the game server's clock, in milliseconds since 1970, UTC. Countdowns go by it.
    std::int64_t AdjustedServerTime() const;
    // A time stamp of the server as this device's clock shows it.
    std::int64_t GetOffsetedTimeSpanInMiliSeconds(std::int64_t time) const { return time + TimeOffset(); }
    std::int32_t GetOffsetedTimeSpanInSeconds(float seconds) const;
    void RequestServerTimeUpdate();

    /// What campaigns are told of this client.
    virtual engine::Table GameDefaultClientData() const;

    // The groups of rooms of which the server tells without the player being there.

    bool RequestSubscribeGroup(const std::string& group);
    bool RequestUnsubscribeGroup(const std::string& group);

    // IGameClient

    UserVariables* PlayerVariables() const override { return &player_.UserVariables; }
    /// Also while the line is down; 0 until somebody has logged in.
    std::int64_t GetPlayerKestrowId() const override;
    std::string GetPlayerName() const override;
    std::string GetPlayerNickName() const { return player_.UserVariables.NickName(); }
    bool IsGuest() const;
    bool IsLoggedInFB() const;
    /// The language in which players want to be met, where rooms have one.
    virtual std::string GetPreferedRoomLocale() const;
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
    std::string GetLoadingPopupPath() const override { return modes_->GetLoadingPopupPath(); }
    void SaveUserSettings(engine::Delegate<void()> onFinished = {}) override;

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

    bool OffersChoiceOfRooms() const override { return FeaturesLocalizedRooms() || FeaturesGameModes(); }
    std::string LastGameModeKey() const override;
    void RequestPlayNow() override { rooms_->RequestPlayNow(); }
    void RequestDeepLinkPromo() override;
    void PutDeepLinkFriendLink() override;
    /// Tells the player why a promotion gives them nothing.
    virtual void ProcessFastPromoResponse(const FastPromoResponse& response);
    std::pair<CurrencyType, std::int64_t> GetZirerurTipPrice() const override;
    void VurodizIrid() override;
    void RequestIncreaseBet(std::int64_t coins) override;
    void RequestIncreaseBetResponse(bool accepts) override;
    void RequestManualAbsent(bool absent) override;
    void RequestExitRoom(bool notPlaying) override;
    engine::Task<bool> RequestRepeat() override;
    void RequestInviteResponse(const std::string& inviter, bool accepts) override {
        rooms_->RequestInviteResponse(inviter, accepts);
    }
    void RequestDoubleOrNothingStatus() override;
    void RequestBasicVariables(std::int64_t kestrowId) override;
    std::int64_t MinCoinsGame() const override { return minCoinsGame_; }
    bool IsOptionFree(const std::string& equipment) const override;
    std::int32_t RoundsOfAGame() const override { return MaxRounds; }

    // IUpdateHandler

    void HandleUpdate() override { OnUpdate(); }
    void HandleLateUpdate() override {}
    /// Before nearly everybody else.
    int GetUpdateOrder() const override { return std::numeric_limits<int>::max() - 999; }
    bool CanUpdate() const override { return IsRunning(); }

protected:
    void OnAwake() override;
    void RegisterServerCommands() override { server_->RegisterServerCommands(); }
    void OnShutdown() override;
    /// Somebody may have set the clock meanwhile.
    void OnPause(bool paused) override {
        if (!paused) SendLobbyPing();
    }
    /// In every frame.
    virtual void OnUpdate() { adminCommands_.HandleAdminCommands(); }
    /// The bursts of OpenPopupCurrencyAdded.
    virtual void InitPools();

    /// The player's settings have come from the backend.
    virtual void UserSettingsCompleteSync() {}

private:
    static constexpr const char* ChatGroup = "chats";
    static constexpr const char* MetPlayersKey = "game.players.cache";

    void OnConnection(const ServerCommand& command);
    void OnConnectionRetry(const ServerCommand&) { isTheoreticallyConnected_ = false; }
    void OnConnectionResume(const ServerCommand&);
    void OnConnectionLost(const ServerCommand&);
    void OnLogin(const ServerCommand& command);
    void ReadLogin(const engine::GameServerObject& data);
    void ForgetLogin();
    void OnLogout(const ServerCommand&);
    void OnRoomJoin(const ServerCommand& command);
    void OnUserExitRoom(const ServerCommand& command);
    void OnUserVariablesUpdate(const ServerCommand& command);
    void OnExtensionResponse(const ServerCommand& command);
    void RouteResponse(const std::string& name, const engine::GameServerObject& params);
    void OnSettingsSynced(const SyncCompleteEvent& event);
    void OnLoginCompleted();
    void OnLogoutCompleted();
    void OnAccountChanged();
    engine::Task<> AddDeepLinkFriend(std::string link);

    engine::Task<> WaitForProfile();
    engine::Task<> KeepInTouch(engine::CancellationToken connection);
    void SendLobbyPing();

    IOC::ServiceBridge<IGameServerClient> server_;
    IOC::ServiceBridge<IGameServerConnection> connection_;
    std::shared_ptr<GameModes> modes_;
    std::shared_ptr<RoomRequests> rooms_;
    AdminTools adminTools_;
    AdminCommands adminCommands_;
    std::map<CurrencyType, std::int32_t> particlePools_;

    mutable KestrowLib::Player player_;
    engine::Table metPlayers_;  ///< accounts and names by their numbers at the game server
    engine::CancellationSource pings_;
    int profileQuestions_ = 0;  ///< only the last one counts, until its answer comes
    std::string loginName_;     ///< whose the last login was
    std::int64_t lastPingSendedTime_ = 0;
    bool isTheoreticallyConnected_ = false;
    bool isReconnectPending_ = false;
    bool isLiveBased_ = false;
    std::int32_t minCoinsGame_ = 5000;
};

}  // namespace KestrowLib
