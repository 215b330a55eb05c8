/*
 * Keeps the local player's data in step with the game server. Start subscribes the handlers; a
 * connection then starts the pings, and a login asks for the ranges and the server time. Variables
 * arrive by two ways, as updates of the user and as a requested profile, and both go through
 * SwitchTo before they are stored. Answers to the lobby requests come back through
 * OnExtensionResponse.
 */
#include "client/net/users/local_player.h"

#include "client/core/events/global_event_manager.h"
#include "client/core/extensions/time_utils.h"
#include "client/core/neighbours/i_deep_linking_service.h"
#include "client/core/neighbours/scene_travel.h"
#include "client/net/objects/server_object_utils.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

using engine::GameServerObject;

// In seconds.
constexpr float FirstPing = 5;
constexpr float PingInterval = 60;

}  // namespace

void LocalPlayer::Describe(engine::ClassBuilder<LocalPlayer>& type) {
    type.Inject(&LocalPlayer::server_).Inject(&LocalPlayer::connection_);
}

void LocalPlayer::Start() {
    SetCurrent(this);
    const std::pair<const char*, ServerCommandHandler> handlers[] = {
        {"connection", ServerCommandHandler::Of<&LocalPlayer::OnConnection>(this)},
        {"login", ServerCommandHandler::Of<&LocalPlayer::OnLogin>(this)},
        {"logout", ServerCommandHandler::Of<&LocalPlayer::OnLogout>(this)},
        {"userVariablesUpdate", ServerCommandHandler::Of<&LocalPlayer::OnUserVariablesUpdate>(this)},
        {"extensionResponse", ServerCommandHandler::Of<&LocalPlayer::OnExtensionResponse>(this)},
    };
    for (const auto& [name, handler] : handlers) server_->SubscribeToServerEvent(*this, name, handler);
    server_->RegisterServerCommands();
    SceneTravel::OnTravelComplete.AddListener<&LocalPlayer::OnTravelComplete>(this);
    Events::GlobalEventManager::AddListener<&LocalPlayer::OnQuit>(this);
}

// What the server tells

void LocalPlayer::OnLogin(const ServerCommand& command) {
    const auto data = ServerObjectUtils::GetObject(command.ClientEvent()->parameters, "data", nullptr);
    // The present value serves as the default, so a login without "liveBased" leaves it unchanged.
    isLiveBased_ = ServerObjectUtils::GetBool(data, "liveBased", isLiveBased_);
    if (auto& links = IDeepLinkingService::Current(); links.CurrentDeepLink()) links.SetSentToGameServer();
    server_->SendRequest("lobby.listRanges", {});
    server_->SendRequest("lobby.timeserver", {});
}

void LocalPlayer::OnUserVariablesUpdate(const ServerCommand& command) {
    const auto user = command.User();
    // Updates about other users also arrive here and must not reach variables_, which describes
    // this player only.
    if (!user || !user->isItMe) return;
    // Has to come before UpdateUser, or a change of account would wipe the values just received.
    SwitchTo(server_->GetKestrowId(user));
    variables_.UpdateUser(*user,
                          ServerObjectUtils::GetStringArray(command.ClientEvent()->parameters, "changedVars", {}));
}

/// Not under the names of the commands, where whoever asked for an answer takes it away.
void LocalPlayer::OnExtensionResponse(const ServerCommand& command) {
    const std::string name = ServerObjectUtils::GetString(command.ClientEvent()->parameters, "cmd", "");
    if (name == "lobby.userVariables") OnProfile(command.Params());
    if (name == "lobby.listRanges") OnRanges(command.Params());
}

void LocalPlayer::OnProfile(const GameServerObject& profile) {
    const std::int64_t account = ServerObjectUtils::GetLong(profile, "id", 0);
    // RequestUserVariables takes any account, so the profile may be another player's. Such a
    // profile, or one without an id, is dropped.
    if (account == 0 || account != GetPlayerKestrowId()) return;
    SwitchTo(account);
    variables_.UpdateUser(profile);
}

void LocalPlayer::OnRanges(const GameServerObject& ranges) {
    // Each answer replaces both lists, and a list missing from it becomes empty.
    loyaltyRanges_ = RangeInfo::CreateFromArray(ServerObjectUtils::GetArray(ranges, "loyalty", {}));
    statusRanges_ = RangeInfo::CreateFromArray(ServerObjectUtils::GetArray(ranges, "status", {}));
}

/// Nothing that another account owned may show under this one.
void LocalPlayer::SwitchTo(std::int64_t account) {
    // The exchange stores the new account and yields the old one. With account_ at 7, another 7
    // clears nothing, and 9 clears the variables and is remembered. A 0 returns before the
    // exchange, so the 7 stays known while no account is.
    if (account == 0 || account == std::exchange(account_, account)) return;
    variables_.EmptyUser();
    variables_.CustomCurrencies.clear();
}

void LocalPlayer::RequestUserVariables(std::int64_t kestrowId) {
    server_->SendRequest("lobby.userVariables", {{"id", kestrowId}});
}

// Signs of life

void LocalPlayer::OnConnection(const ServerCommand&) {
    // Each connection gets a new source, whose token belongs to its own ping loop.
    pings_ = {};
    KeepInTouch(pings_.Token());
}

engine::Task<> LocalPlayer::KeepInTouch(engine::CancellationToken connection) {
    co_await engine::Delay(FirstPing, connection);
    // The loop has no exit condition and relies on the token given to both delays. Pings fall due
    // 5, 65 and 125 seconds after the connection.
    while (true) {
        SendLobbyPing();
        co_await engine::Delay(PingInterval, connection);
    }
}

void LocalPlayer::SendLobbyPing() {
    // Skips this ping but not the loop: a login 20 seconds after the connection misses the ping at
    // 5 and gets its first at 65.
    if (!connection_->IsConnectedAndLoggedIn()) return;
    server_->SendRequest("lobby.ping", {});
    lastPingSendedTime_ = TimeUtils::CurrentTimeMillis();
    server_->SendRequest("lobby.timeserver", {});
}

// People

std::string LocalPlayer::GetPlayerName() const {
    const auto user = MySelf();
    return user ? user->name : "";
}

std::shared_ptr<engine::GameServerUser> LocalPlayer::GetUserById(std::int32_t playerId) const {
    // Only the room joined last is searched. Without a room, or for a user who isn't in it, the
    // result is null, which GetNickname turns into an empty name.
    const auto room = server_->GetLastJoinedRoom();
    return room ? room->FindUser(playerId) : nullptr;
}

std::string LocalPlayer::GetNickname(std::int32_t playerId) const {
    const auto user = GetUserById(playerId);
    return user ? user->name : "";
}

}  // namespace KestrowLib
