// Who the other players are, also those who have left the room.

#include "client/base/core/extensions/hashtable_extensions.h"
#include "client/base/core/neighbours/i_locales.h"
#include "client/base/core/neighbours/i_login_state.h"
#include "client/features/game_client/game_client.h"
#include "client/servers/net/requests/requests.h"
#include "client/servers/settings/prefs.h"
#include "client/shell/neighbours/i_toasts.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib {
namespace {

using namespace Kestrow::SDK::Extensions;

std::string IdKey(std::int32_t playerId) { return std::to_string(playerId) + ".id"; }
std::string NickKey(std::int32_t playerId) { return std::to_string(playerId) + ".nick"; }

}  // namespace

std::shared_ptr<engine::GameServerUser> GameClient::GetUserById(std::int32_t playerId) const {
    const auto room = server_->GetLastJoinedRoom();
    return room ? room->FindUser(playerId) : nullptr;
}

std::string GameClient::GetNickname(std::int32_t playerId) const {
    const auto user = GetUserById(playerId);
    return user && !user->name.empty() ? user->name : GetCachedKestrowNick(playerId);
}

void GameClient::RequestUserVariables(std::int64_t kestrowId) { GameRequests::RequestUserVariables(kestrowId); }

void GameClient::RequestUserProfile(std::int64_t kestrowId) {
    GameRequests::RequestUserProfile(kestrowId);
    WaitForProfile();
}

/// The scene opens it. Later than this the player does something else.
engine::Task<> GameClient::WaitForProfile() {
    constexpr float LongestWait = 5;  // in seconds
    const int own = ++profileQuestions_, player = ILoginState::Current().PlayerNumber();
    co_await engine::Delay(LongestWait);
    if (own == profileQuestions_ && player == ILoginState::Current().PlayerNumber())
        IToasts::Current().SayThatItFailed();
}

void GameClient::OnUserExitRoom(const ServerCommand& command) {
    const auto user = command.User();
    const auto room = command.Room();
    if (user && !user->isItMe && room && room->isGame)
        SetCachedKestrowId(user->id, server_->GetKestrowId(user), user->name);
}

void GameClient::SetCachedKestrowId(std::int32_t playerId, std::int64_t kestrowId, const std::string& nickname) {
    if (playerId < 0) return;
    metPlayers_.Set(IdKey(playerId), std::to_string(kestrowId));
    metPlayers_.Set(NickKey(playerId), nickname);
    Prefs::Set(MetPlayersKey, metPlayers_);
}

std::int64_t GameClient::GetCachedKestrowId(std::int32_t playerId) const {
    return HashtableExtensions::Get(metPlayers_, IdKey(playerId), std::int64_t(0));
}

std::string GameClient::GetCachedKestrowNick(std::int32_t playerId) const {
    const std::string* const known = metPlayers_[NickKey(playerId)].If<std::string>();
    return known ? *known : ILocales::Current().Get("Generic.Player");
}

void GameClient::ClearKestrowIdCache() {
    if (metPlayers_.IsEmpty()) return;
    metPlayers_.Clear();
    Prefs::Set(MetPlayersKey, metPlayers_);
}

}  // namespace KestrowLib
