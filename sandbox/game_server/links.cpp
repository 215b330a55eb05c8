// Links by which players call friends to a game. Each leads to whoever made it: wherever they wait, both meet there.

#include <random>

#include "sandbox/game_server/game_server.h"

namespace sandbox {

using engine::GameServerObject;

namespace {

/// Who calls friends before they make the game writes to them in another program first.
constexpr std::chrono::minutes kTimeToMakeGame{10};

}  // namespace

std::string GameServer::CodeFor(const Account& account) {
    std::random_device chance;  // nobody guesses the way to a private table
    const std::string code = std::to_string(chance()) + std::to_string(chance());
    hostsByCode_[code] = account.id;
    if (!FindTableForFriends(&account)) gamesToCome_[account.id].expectedUntil = options_.clock() + kTimeToMakeGame;
    return code;
}

const Account* GameServer::FindHost(const std::string& code) {
    const auto known = hostsByCode_.find(code);
    return known == hostsByCode_.end() ? nullptr : accounts_.Find(known->second);
}

MatchRoom* GameServer::FindTableForFriends(const Account* host) {
    MatchRoom* const match = host ? FindMatch(*host) : nullptr;
    return match && match->IsForFriends() && match->HasFreeSeat() ? match : nullptr;
}

GameServer::GameToCome* GameServer::FindGameToCome(const Account* host) {
    const auto game = host ? gamesToCome_.find(host->id) : gamesToCome_.end();
    const bool isExpected = game != gamesToCome_.end() && options_.clock() < game->second.expectedUntil;
    return isExpected ? &game->second : nullptr;
}

/// Who is new learns to play first.
void GameServer::FollowLink(const Account& account) {
    if (options_.leadsNewGuests && account.gamesPlayed == 0) return;
    const std::string code = std::exchange(codesOfLogins_[account.id], "");
    const Account* const host = FindHost(code);
    if (code.empty() || host == &account) return;
    if (FindTableForFriends(host)) return void(AskToPlay(*host, account));
    GameToCome* const game = FindGameToCome(host);
    if (!game || FindMatch(*host))
        return void(Tell(account, "room.match", {{"error", GameServerObject{{"message", "There is no free seat"}}}}));
    game->friends.insert(account.id);
    Tell(account, "room.match", {{"inviter", host->nickname}});
}

void GameServer::AskEarlyFriends(const Account& host) {
    const auto game = gamesToCome_.extract(host.id);
    if (!game) return;
    for (const std::int64_t early : game.mapped().friends)
        if (const Account& account = *accounts_.Find(early); !FindMatch(account)) AskToPlay(host, account);
}

}  // namespace sandbox
