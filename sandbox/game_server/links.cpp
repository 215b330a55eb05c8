// Links by which players call friends to a game. Each leads to whoever made it: wherever they wait, both meet there.

#include <random>

#include "sandbox/game_server/game_server.h"

namespace sandbox {

using engine::GameServerObject;

namespace {

/// Who gets a link reads it in another program, and may have to start the game. Bots leave the seats free for so long.
constexpr std::chrono::minutes kTimeForReaders{3};
/// Who calls friends before they make the game writes to them in another program first.
constexpr std::chrono::minutes kTimeToMakeGame{10};
/// Whoever opens a link in a match, or learns to play first, follows it afterwards. Later nobody expects it any more.
constexpr std::chrono::hours kTimeToFollow{1};

}  // namespace

std::string GameServer::CodeFor(const Account& account) {
    std::random_device chance;  // nobody guesses the way to a private table
    const std::string code = std::to_string(chance()) + std::to_string(chance());
    hostsByCode_[code] = account.id;
    if (MatchRoom* const match = FindTableForFriends(&account))
        match->Await(kTimeForReaders);
    else
        gamesToCome_[account.id].expectedUntil = options_.clock() + kTimeToMakeGame;
    return code;
}

const Account* GameServer::FindHost(const std::string& code) {
    const auto known = hostsByCode_.find(code);
    return known == hostsByCode_.end() ? nullptr : accounts_.Find(known->second);
}

MatchRoom* GameServer::FindTableForFriends(const Account* host) {
    MatchRoom* const match = host ? FindMatch(*host) : nullptr;
    return match && match->Host() && match->HasFreeSeat() ? match : nullptr;
}

GameServer::GameToCome* GameServer::FindGameToCome(const Account* host) {
    const auto game = host ? gamesToCome_.find(host->id) : gamesToCome_.end();
    const bool isExpected = game != gamesToCome_.end() && options_.clock() < game->second.expectedUntil;
    return isExpected ? &game->second : nullptr;
}

/// Who waits or plays with the host has followed it already.
void GameServer::KeepLink(const Account& account, const Account* host) {
    const MatchRoom* const match = FindMatch(account);
    if (!host || !match || !match->HasSeatOf(*host))
        linksToFollow_[account.id] = {host, options_.clock() + kTimeToFollow};
}

/// Who is new learns to play first.
void GameServer::FollowLink(const Account& account) {
    if (!HasTimeForFriends(account)) return;
    if (options_.leadsNewGuests && account.gamesPlayed == 0 && !lastGames_.contains(account.id)) return;
    const auto link = linksToFollow_.extract(account.id);
    if (!link || options_.clock() >= link.mapped().until) return;
    const Account* host = link.mapped().host;
    if (host == &account) return;
    // Links live longer than friendships: whoever is blocked finds nobody there.
    if (host && options_.mayReach && !options_.mayReach(account.id, host->id)) host = nullptr;
    if (FindTableForFriends(host)) return void(AskToPlay(*host, account));
    GameToCome* const game = FindGameToCome(host);
    if (!game || FindMatch(*host))
        return void(Tell(account, "room.match", {{"error", GameServerObject{{"message", "There is no free seat"}}}}));
    game->friends.insert(account.id);
    Tell(account, "room.match", {{"inviter", host->nickname}});
}

bool GameServer::HasTimeForFriends(const Account& account) {
    const MatchRoom* const match = FindMatch(account);
    return !match || (match->TheTable().isPrivate && match->HasFreeSeat());
}

void GameServer::AskBack(const Account& guest, const Account* host) {
    if (host && host != &guest)
        linksToFollow_.try_emplace(guest.id, host, options_.clock() + MatchRoom::TimeToComeBack);
}

void GameServer::AskEarlyFriends(const Account& host) {
    if (FindGameToCome(&host)) FindMatch(host)->Await(kTimeForReaders);
    const auto game = gamesToCome_.extract(host.id);
    if (!game) return;
    for (const std::int64_t early : game.mapped().friends)
        if (const Account& account = *accounts_.Find(early); !HasTimeForFriends(account) || !AskToPlay(host, account))
            KeepLink(account, &host);  // is asked once they are back
}

}  // namespace sandbox
