#include "client/features/game_client/game_client.h"

#include <cmath>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/events/app_events.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/events/i_command_service.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/extensions/time_utils.h"
#include "client/base/core/ioc/active_container.h"
#include "client/base/core/neighbours/connection_events.h"
#include "client/base/core/neighbours/i_connection_state_service.h"
#include "client/base/core/neighbours/i_deep_linking_service.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_missions.h"
#include "client/base/core/neighbours/i_project_settings.h"
#include "client/base/util/text/sem_ver.h"
#include "client/base/util/text/string_extensions.h"
#include "client/servers/connection/connection_data_provider.h"
#include "client/servers/net/facade/room_info.h"
#include "client/servers/net/objects/server_object_helpers.h"
#include "client/servers/net/objects/server_object_utils.h"
#include "client/servers/net/requests/requests.h"
#include "client/servers/net/users/player_avatars.h"
#include "client/servers/settings/prefs.h"
#include "client/servers/settings/project/base_game_settings.h"
#include "client/servers/settings/project_settings.h"
#include "client/servers/settings/server/default_game_server_settings.h"
#include "client/servers/settings/user_settings_manager.h"
#include "client/shell/scenes/scene_mutexes.h"
#include "client/shell/travel/traveler.h"
#include "engine/console/console.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

using engine::GameServerObject;

// In seconds.
constexpr float FirstPing = 5;
constexpr float PingInterval = 60;

/// A date of the server, in milliseconds since 1970; the zero date for one that no calendar has.
engine::DateTime ReadDate(const GameServerObject& data, const char* key) {
    if (!data.ContainsKey(key)) return {};
    try {
        return TimeUtils::DateTimeFromUnixTimestampMilliseconds(Read::GetLong(data, key, 0));
    } catch (const std::out_of_range&) {
        return {};
    }
}

}  // namespace

void GameClient::Describe(engine::ClassBuilder<GameClient>& type) {
    type.Base<Component>().Inject(&GameClient::server_).Inject(&GameClient::connection_);
}

// Its life

void GameClient::OnAwake() {
    PersistentSingleton::OnAwake();
    IGameClient::SetCurrent(this);
    ILobbyClient::SetCurrent(this);
    ForgetLogin();
    modes_ = IOC::ActiveContainer::CreateInstance<GameModes>();
    rooms_ = IOC::ActiveContainer::CreateInstance<RoomRequests>();
    metPlayers_ = Prefs::Get(MetPlayersKey, engine::Table());

    using Handler = ServerCommandHandler;
    const std::pair<const char*, Handler> handlers[] = {
        {"connection", Handler::Of<&GameClient::OnConnection>(this)},
        {"connectionRetry", Handler::Of<&GameClient::OnConnectionRetry>(this)},
        {"connectionResume", Handler::Of<&GameClient::OnConnectionResume>(this)},
        {"connectionLost", Handler::Of<&GameClient::OnConnectionLost>(this)},
        {"login", Handler::Of<&GameClient::OnLogin>(this)},
        {"logout", Handler::Of<&GameClient::OnLogout>(this)},
        {"roomJoin", Handler::Of<&GameClient::OnRoomJoin>(this)},
        {"userExitRoom", Handler::Of<&GameClient::OnUserExitRoom>(this)},
        {"userVariablesUpdate", Handler::Of<&GameClient::OnUserVariablesUpdate>(this)},
        {"extensionResponse", Handler::Of<&GameClient::OnExtensionResponse>(this)},
        {"playerStatus", {*this, [this](const ServerCommand& command) { CachedPlayerStatusCommand = command; }}},
    };
    for (const auto& [name, handler] : handlers) SubscribeToServerEvent(name, handler);
    RegisterServerCommands();
    AddEventListener<&GameClient::OnSettingsSynced>(this);
    ConnectionEvents::OnLoginComplete.AddListener<&GameClient::OnLoginCompleted>(this);
    ConnectionEvents::OnLogoutComplete.AddListener<&GameClient::OnLogoutCompleted>(this);
    player_.OnAccountChanged.AddListener<&GameClient::OnAccountChanged>(this);
    // The game server gets to know a link only at a login.
    IDeepLinkingService::Current().OnDeepLinkProcessed.AddListener<&GameClient::Reconnect>(this);
    UpdateHandlers::RegisterUpdateCallbackPriotity(*this, false, true);
    adminCommands_.RegisterAdminCommand(AdminCommandType::KillConnection,
                                        {*this, [this](const AdminCommand&) { KillConnection(); }});
    InitPools();
}

void GameClient::OnShutdown() {
    PersistentSingleton::OnShutdown();
    UpdateHandlers::UnregisterUpdateCallback(*this);
    adminTools_.StopAdminServer();
    if (server_.HasService()) server_->Shutdown();
}

// The line

void GameClient::OnConnection(const ServerCommand& command) {
    isTheoreticallyConnected_ = Read::GetBool(command.ClientEvent()->parameters, "success", false);
    isReconnectPending_ = false;  // a login follows anyway
    pings_ = {};
    KeepInTouch(pings_.Token());
}

/// The session goes on without a login.
void GameClient::OnConnectionResume(const ServerCommand&) {
    isTheoreticallyConnected_ = true;
    ProcessPendingReconnect();
}

void GameClient::OnConnectionLost(const ServerCommand&) {
    engine::LogWarning("[GameClient] OnConnectionLost");
    isTheoreticallyConnected_ = false;
    SceneMutexes::Current().Reconnect.Reset();  // nobody may wait for a login that was broken off
}

engine::Task<> GameClient::KeepInTouch(engine::CancellationToken connection) {
    co_await engine::Delay(FirstPing, connection);
    while (true) {
        SendLobbyPing();
        co_await engine::Delay(PingInterval, connection);
    }
}

void GameClient::SendLobbyPing() {
    if (!connection_->IsConnectedAndLoggedIn()) return;
    SendGameRequest("lobby.ping");
    lastPingSendedTime_ = TimeUtils::CurrentTimeMillis();
    RequestServerTimeUpdate();
}

void GameClient::RequestServerTimeUpdate() {
    if (connection_->IsConnectedAndLoggedIn()) SendGameRequest("lobby.timeserver");
}

std::int64_t GameClient::AdjustedServerTime() const { return TimeUtils::CurrentAdjustedServerTimeMillis(); }

std::int32_t GameClient::GetOffsetedTimeSpanInSeconds(float seconds) const {
    return std::int32_t(std::nearbyint(server_->TimeOffsetSeconds() + seconds));
}

bool GameClient::IsReconnecting() const { return !SceneMutexes::Current().Reconnect.IsOpen(); }

void GameClient::Reconnect() {
    if (IsReconnecting()) return;
    isReconnectPending_ = Traveler::IsTraveling() || !connection_->IsConnectedAndLoggedIn();
    if (isReconnectPending_) return;
    IConnectionStateService::Current().ReloginToGameServer();
    SceneMutexes::Current().Reconnect.Acquire();
}

void GameClient::ProcessPendingReconnect() {
    if (std::exchange(isReconnectPending_, false)) Reconnect();
}

bool GameClient::RequestSubscribeGroup(const std::string& group) {
    return server_->SendRequest(engine::SubscribeRoomGroupRequest{group});
}

bool GameClient::RequestUnsubscribeGroup(const std::string& group) {
    return server_->SendRequest(engine::UnsubscribeRoomGroupRequest{group});
}

// Logins

void GameClient::ForgetLogin() {
    const auto& settings = Settings::BaseGameSettings::Current();
    MaxRounds = settings.MaxRounds;
    MaxPointsRounds = settings.MaxPointsRounds;
    minCoinsGame_ = settings.MinCoinsGame;
    FreePairsGame = FreeFastGame = FreePrivateGame = isLiveBased_ = false;
    player_.PlatformId = player_.RegistrationDate = 0;
}

/// It says only what differs from the usual: what it said to another player doesn't hold.
void GameClient::OnLogin(const ServerCommand& command) {
    const std::string name = GetPlayerName();
    if (std::exchange(loginName_, name) != name) ForgetLogin();
    const Events::TermsOfServiceAcceptedEvent accepted;
    Events::GlobalEventManager::TriggerEvent(accepted);
    IOC::ActiveContainer::Resolve<Events::ICommandService>()->Trigger(accepted);
    SimpleMutex& reconnect = SceneMutexes::Current().Reconnect;
    if (!reconnect.IsOpen()) KWLog::L(CommonLogCategories::GameServer)("Reconnect login finished!");
    reconnect.Release();
    if (const auto data = Read::GetObject(command.ClientEvent()->parameters, "data", nullptr)) ReadLogin(data);
}

void GameClient::ReadLogin(const GameServerObject& data) {
    const auto rounds = Read::GetIntArray(data, "ro", {});
    if (rounds.size() > 3) {
        MaxRounds = rounds[1];
        MaxPointsRounds = rounds[3];
    }
    player_.Birthday = ReadDate(data, "b");
    player_.RegistrationDate = Read::GetLong(data, "registrationDate", player_.RegistrationDate);
    player_.PlatformId = Read::GetLong(data, "f", player_.PlatformId);
    player_.Gender = KestrowLib::Player::GenderType(Read::GetByte(data, "g", 0));
    minCoinsGame_ = Read::GetInt(data, "mc", minCoinsGame_);
    LevelRanges = Read::GetIntArray(data, "rls", LevelRanges);
    IsNewPlayer = data.ContainsKey("new");
    if (IsNewPlayer) InitialCoins = Read::GetInt(data, "new", InitialCoins);
    const std::pair<const char*, bool*> switches[] = {{"freePairsGame", &FreePairsGame},
                                                      {"freeFastGame", &FreeFastGame},
                                                      {"freePrivateGame", &FreePrivateGame},
                                                      {"liveBased", &isLiveBased_}};
    for (const auto& [key, value] : switches) *value = Read::GetBool(data, key, *value);
    if (data.ContainsKey("pendingPayments")) SendGameRequest("LOGIN_PENDING_PAYMENTS", {{"params", data}});
}

void GameClient::OnLogout(const ServerCommand&) {
    SceneMutexes::Current().Reconnect.Reset();
    if (!server_->IsPauseInProgress()) player_.UserVariables.EmptyUser();
}

/// Right after it the server is told that the game is ready for a room.
void GameClient::OnLoginCompleted() {
    adminTools_.CloseAdminMenu(true);
    if (!IsPlayerAdmin()) adminTools_.StopAdminServer();
    dailyBonusShowed = false;
    RequestLobbyListFriends();
}

void GameClient::OnLogoutCompleted() {
    adminTools_.CloseAdminMenu(true);
    dailyBonusShowed = false;
}

void GameClient::RequestClientReady() { SendGameRequest("lobby.clientready"); }

/// What belongs to the account and isn't sent by itself.
void GameClient::OnAccountChanged() {
    ChatClientEntity().ForgetPlayer();
    IFriends::Current().Forget();
    RequestLobbyListFriends();
    GameRequests::RequestRanges();
}

// What the server tells

/// The scene that is on follows the player, or else the traveller.
void GameClient::OnRoomJoin(const ServerCommand& command) {
    const auto room = command.Room();
    if (!room) return;
    const bool hearsChats = server_->IsInRoomsGroup(ChatGroup);
    if (room->isGame == hearsChats) hearsChats ? RequestUnsubscribeGroup(ChatGroup) : RequestSubscribeGroup(ChatGroup);
    if (!room->isGame) return;
    const RoomInfo joined = RoomInfo::Current();
    if (const auto mode = modes_->GetGameMode(joined.Type)) modes_->SetCurrentGameModeId(mode->Id);
    player_.UserVariables.LastBetCoins = joined.BetCoins;
}

void GameClient::OnUserVariablesUpdate(const ServerCommand& command) {
    const auto user = command.User();
    if (!user || !user->isItMe) return;
    const auto changed = Read::GetStringArray(command.ClientEvent()->parameters, "changedVars", {});
    const auto isBenefits = [](const std::string& name) {
        return Kestrow::SDK::Extensions::StringExtensions::EqualsIgnoreCase(name, "ben");
    };
    const std::int64_t account = server_->GetKestrowId(user);
    if (std::any_of(changed.begin(), changed.end(), isBenefits)) SearchAndRefreshAvatars(account);
    player_.UpdateUservariables(account, *user, changed);
}

/// Not under the names of the commands, where whoever asked for an answer takes it away.
void GameClient::OnExtensionResponse(const ServerCommand& command) {
    const std::string name = Read::GetString(command.ClientEvent()->parameters, "cmd", "");
    if (name.empty()) return;
    try {
        RouteResponse(name, command.Params());
    } catch (const std::exception&) {
        KWLog::F(CommonLogCategories::GameServer, std::current_exception())("Failed to execute OnExtensionResponse");
    }
}

void GameClient::RouteResponse(const std::string& name, const GameServerObject& params) {
    const std::int64_t account = Read::GetLong(params, "id", 0);
    if (name == "lobby.userVariables" && account != 0 && account == GetPlayerKestrowId())
        player_.UpdateUserVariables(params);
    if (name == "lobby.profile") ++profileQuestions_;
    if (name == "lobby.listRanges")
        player_.UpdateRanges(Read::GetArray(params, "loyalty", {}), Read::GetArray(params, "status", {}));
    if (name == "store.itemsByEquipmentType" && params)
        ItemsByEquipmentType[Read::GetString(params, "et", "")] =
            Item::CreateFromArray(Read::GetArray(params, "items", {}));
    if (const auto atoms = Read::GetArray(params, "$atoms$", nullptr))
        IMissions::Current().OnAtomsReceived(ServerObjectHelpers::ToArrayList(atoms));
}

void GameClient::OnSettingsSynced(const SyncCompleteEvent& event) {
    const bool isOfPlayer = dynamic_cast<const IUserSettingsManager*>(event.Manager.Get());
    if (isOfPlayer && event.State == SyncSettingsState::CompleteSync) UserSettingsCompleteSync();
}

// Who the player is

std::string GameClient::GetPlayerName() const {
    const auto user = MySelf();
    return user ? user->name : ILocales::Current().Get("Generic.Player");
}

std::int64_t GameClient::GetPlayerKestrowId() const {
    const std::int64_t account = server_->GetKestrowId(MySelf());
    return account != 0 ? account : IOC::ActiveContainer::Resolve<IConnectionData>()->GetCachedIdUser();
}

bool GameClient::IsGuest() const {
    return IOC::ActiveContainer::Resolve<IConnectionData>()->GetLoginPlatform() == LoginPlatform::Guest;
}
bool GameClient::IsLoggedInFB() const {
    return IOC::ActiveContainer::Resolve<IConnectionData>()->GetLoginPlatform() == LoginPlatform::Facebook;
}

std::string GameClient::GetPreferedRoomLocale() const { return ILocales::Current().LocaleCode(); }

void GameClient::SaveUserSettings(engine::Delegate<void()> onFinished) {
    const auto finish = [onFinished](bool) { onFinished(); };
    IOC::ActiveContainer::Resolve<IUserSettingsManager>()->SyncSettings(SyncSettingsState::SaveOnly,
                                                                        ISettingsManager::OnFinished::Free(finish));
}

std::int32_t GameClient::IdVideoGame() const { return IProjectSettings::Current().GetGameId(); }
std::string GameClient::GameVersionLabel() const { return ProjectSettings::GetBundleVersion(); }

bool GameClient::IsInReviewMode() const {
    const std::int32_t reviewed = Settings::DefaultGameServerSettings::Current().ReviewVersion;
    const Kestrow::SDK::Versioning::SemVer version(ProjectSettings::GetBundleVersion());
    return reviewed >= 0 && version.ToVersionInt() >= reviewed;
}

engine::Table GameClient::GameDefaultClientData() const {
    const LoginPlatform platform = IOC::ActiveContainer::Resolve<IConnectionData>()->GetLoginPlatform();
    return {{"loginType", Extensions::MiscExt::Name(platform, false, false)}};
}

std::string GameClient::LastGameModeKey() const {
    const auto mode = FeaturesGameModes() ? modes_->LastGameMode() : nullptr;
    return mode ? mode->LocaleKey : "";
}

std::string GameClient::GameSceneName() const {
    const auto mode = modes_->LastGameMode();
    return mode ? mode->GetOwnSceneName() : "";
}

}  // namespace KestrowLib
