#include "sandbox/lobby/residents.h"

#include <algorithm>
#include <string>

#include "sandbox/game_server/game_server.h"

namespace sandbox {
namespace {

using std::chrono::milliseconds;
using std::chrono::seconds;

constexpr std::int64_t kHour = 3'600'000;
constexpr milliseconds kTimeToAccept{1'500};
constexpr seconds kTimeBetweenMoves{25};

constexpr struct {
    const char* name;
    const char* country;
    Residents::Place place;  ///< at the start
    int hoursAgo;            ///< since they were here, if they aren't
    std::int64_t level;
    int played, won;  ///< this week
} kPeople[] = {
    {"Ada", "gb", Residents::Place::Lobby, 0, 12, 24, 13},   {"Bruno", "it", Residents::Place::Away, 26, 7, 4, 2},
    {"Salma", "eg", Residents::Place::Lobby, 0, 19, 51, 26}, {"Ines", "es", Residents::Place::Lobby, 0, 4, 10, 3},
    {"Kofi", "gh", Residents::Place::OtherGame, 0, 9, 7, 4}, {"Jonas", "de", Residents::Place::Away, 80, 31, 0, 0},
    {"Marina", "pt", Residents::Place::Lobby, 0, 2, 14, 6},  {"Noor", "ma", Residents::Place::Away, 400, 5, 0, 0}};
constexpr std::size_t kKnown = std::size(kPeople);

std::int64_t IdOf(std::size_t number) { return Accounts::kLastPlayer + 1 + std::int64_t(number); }
std::size_t NumberOf(std::int64_t account) { return std::size_t(account - IdOf(0)); }

}  // namespace

Residents::Residents(GameServer& game)
    : game_(game), random_(game.Options().seed), nextMove_(game.Options().clock() + kTimeBetweenMoves) {
    for (std::size_t i = 0; i < kKnown; ++i) lively_.push_back(Find(IdOf(i))->id);
    game.Options().absentInvited = [this](const Account& inviter, const Account& invited) {
        const Place place = PlaceOf(invited.id);
        if (place == Place::Lobby)
            invitations_.push_back({game_.Options().clock() + kTimeToAccept, inviter.id, invited.id});
    };
}

const Account* Residents::Find(std::int64_t id) {
    const Account* const known = game_.FindPerson(id);
    if (known || !IsOne(id)) return known;
    const std::size_t number = NumberOf(id);
    const auto& person = kPeople[number % kKnown];
    const std::string name = std::to_string(number + 1);
    Account account;
    account.id = id;
    account.user = "resident-" + name;
    account.password = std::to_string(std::random_device()());
    account.nickname = number < kKnown ? person.name : person.name + (" " + name);
    account.country = person.country;
    account.experience = (person.level - 1) * Account::kExperiencePerLevel + 64;
    account.gamesPlayed = person.played;
    account.gamesWon = person.won;
    return &game_.People().Add(std::move(account));
}

void Residents::Update() {
    const milliseconds now = game_.Options().clock();
    const auto due = std::ranges::partition(invitations_, [now](const auto& each) { return each.answeredAt > now; });
    const std::vector<Invitation> answered(due.begin(), due.end());
    invitations_.erase(due.begin(), due.end());
    for (const Invitation& each : answered) game_.PlayWith(each.inviter, *game_.People().Find(each.invited));
    if (!game_.Options().hasLivelyFriends || now < nextMove_) return;
    nextMove_ = now + kTimeBetweenMoves;
    MoveSomebody();
}

/// But the first one is always there.
void Residents::MoveSomebody() {
    const std::int64_t account = lively_[1 + random_() % (lively_.size() - 1)];
    const Place place = PlaceOf(account);
    if (place != Place::Match) places_[account] = place == Place::Away ? Place::Lobby : Place::Away;
    lastSeen_[account] = game_.Options().UnixTime();
}

std::vector<std::int64_t> Residents::FriendsOfAll() {
    std::vector<std::int64_t> friends(std::size_t(game_.Options().friendsOfAll));
    for (std::size_t i = 0; i < friends.size(); ++i) friends[i] = Find(IdOf(i))->id;
    return friends;
}

Residents::Place Residents::PlaceOf(std::int64_t account) const {
    if (game_.IsPlaying(account)) return Place::Match;
    if (MatchRoom::FindStranger(account)) return Place::Lobby;
    const auto moved = places_.find(account);
    return moved != places_.end() ? moved->second : kPeople[NumberOf(account) % kKnown].place;
}

std::int64_t Residents::LastSeen(std::int64_t account) const {
    const auto seen = lastSeen_.find(account);
    if (seen != lastSeen_.end()) return seen->second;
    const std::size_t number = NumberOf(account);
    const int hours = kPeople[number % kKnown].hoursAgo + int(number / kKnown);
    return game_.Options().clockStart - hours * kHour;
}

}  // namespace sandbox
