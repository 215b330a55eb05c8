#include "sandbox/tournaments/tournaments.h"

#include <algorithm>

#include "sandbox/game_server/game_server.h"

namespace sandbox {

using engine::GameServerArray;
using engine::GameServerObject;

namespace {

constexpr std::size_t kPlaces = 8, kRounds = 3;
/// Of matches that nobody sees.
constexpr std::int64_t kQuickMatch = 5'000;
/// For those who still play when the time of the round is up.
constexpr std::int64_t kMoreTime = 30'000;
/// For those who came from another match, after it; and for that match, from the beginning of the round.
constexpr std::int64_t kTimeToCome = 120'000, kLongestWait = 1'200'000;
/// Before a bot comes in place of a person who doesn't.
constexpr std::chrono::seconds kPatience{60};

}  // namespace

Tournaments::Tournaments(GameServer& game) : game_(game), random_(game.Options().seed) {
    Open();
    game.Options().matchEnded.push_back([this](const Account& account, bool hasWon) { OnMatchEnded(account, hasWon); });
    game.Add("tournament.next", [this](Account& account, const Object&) -> std::optional<Object> {
        if (!Find(account.id)) account.coins += std::exchange(account.cupFee, 0);  // the servers ended before that cup
        TellStanding(account);
        return std::nullopt;
    });
    game.Add("tournament.info", [this](Account&, const Object& params) -> std::optional<Object> {
        const auto* const round = params.Find<std::int32_t>("idRound");
        Object answer{{"tournament", Describe()}};
        if (round) answer.Put("idRound", *round).Put("games", DuelsOf(*round));
        return answer;
    });
    game.Add("tournament.join", [this](Account& account, const Object&) -> std::optional<Object> {
        Join(account);
        return StandingOf(account).Put("tournament", Describe());
    });
    game.Add("room.playTournament", [this](Account& account, const Object&) { return Play(account); });
}

std::int64_t Tournaments::Now() const { return game_.Options().clock().count(); }

// The course of a cup

void Tournaments::Open() {
    entrants_.clear();
    rounds_.clear();
    news_.clear();
    current_ = 0;
    for (std::size_t i = 0; i < kRounds; ++i) rounds_.push_back({.id = ++lastRound_, .start = 0, .end = 0});
    PlanFrom(0, Now() + times.inscription.count());
}

void Tournaments::PlanFrom(std::size_t round, std::int64_t start) {
    for (; round < rounds_.size(); ++round) {
        rounds_[round].start = start;
        rounds_[round].end = start + times.round.count();
        start = rounds_[round].end + times.pause.count();
    }
}

void Tournaments::Update() {
    GoOn();
    // Not before: the match that was won may have ended the round, or the cup.
    std::erase_if(news_, [this](const News& news) { return Tell(news); });  // who isn't here hears it on coming back
}

void Tournaments::GoOn() {
    if (IsOver()) {
        if (Now() >= rounds_.back().end + times.rest.count()) Open();
        return;
    }
    Round& round = rounds_[current_];
    if (!round.isActive && Now() >= round.start) {
        if (entrants_.empty()) return PlanFrom(0, Now() + times.inscription.count());  // nobody wants to play yet
        if (current_ == 0) Begin();
        round.isActive = true;
    }
    if (round.isActive) PlayRound(round);
}

void Tournaments::Begin() {
    for (std::int64_t id = Accounts::kLastPlayer + 1; entrants_.size() < kPlaces; ++id)
        entrants_.push_back({id, false});
    std::vector<std::int64_t> players;
    for (const Entrant& entrant : entrants_) players.push_back(entrant.account);
    for (std::size_t i = players.size(); i > 1; --i)
        std::swap(players[i - 1], players[std::size_t(random_.Below(int(i)))]);
    Draw(players);
}

void Tournaments::Draw(const std::vector<std::int64_t>& players) {
    for (std::size_t i = 0; i + 1 < players.size(); i += 2)
        rounds_[current_].duels.push_back({.players = {players[i], players[i + 1]}});
}

void Tournaments::PlayRound(Round& round) {
    for (Duel& duel : round.duels)
        if (duel.winner == 0) Follow(duel, round);
    if (std::ranges::all_of(round.duels, [](const Duel& duel) { return duel.winner != 0; })) return EndRound(round);
    PlanFrom(current_ + 1, round.end + times.pause.count());  // clients go by the clock, and this one may take longer
}

void Tournaments::Follow(Duel& duel, Round& round) {
    const auto isPerson = [this](std::int64_t account) { return Find(account)->isPerson; };
    if (std::ranges::none_of(duel.players, isPerson)) {
        if (Now() >= round.start + kQuickMatch) Decide(duel, duel.players[std::size_t(random_.Below(2))]);
        return;
    }
    MatchRoom* table = nullptr;
    bool isAnybodyBusy = false;
    for (const std::int64_t player : duel.players) {
        MatchRoom* const match = isPerson(player) ? game_.FindMatch(*game_.People().Find(player)) : nullptr;
        if (!match) continue;
        if (match->Token() == TokenOf(duel))
            table = match;
        else
            isAnybodyBusy = isAnybodyBusy || !match->TheMatch().HasEnded();
    }
    duel.hasBegun = duel.hasBegun || (table && table->IsRunning());
    if (isAnybodyBusy && !duel.hasBegun && Now() < round.start + kLongestWait) {
        round.end = std::max(round.end, Now() + kTimeToCome);
        if (table) table->KeepBotsAway();
    }
    if (table && Now() >= round.end) round.end = Now() + kMoreTime;
    const bool isOver = !table && (duel.hasBegun || Now() >= round.end);
    if (isOver) Decide(duel, duel.players[isPerson(duel.players[0]) ? 1 : 0]);
}

void Tournaments::Decide(Duel& duel, std::int64_t winner) {
    duel.winner = winner;
    for (const std::int64_t player : duel.players) {
        Entrant& entrant = *Find(player);
        entrant.isOut = player != winner;
        if (!entrant.isPerson) continue;
        std::erase_if(news_, [player](const News& old) { return old.account == player; });
        news_.push_back({player, player == winner});
        if (entrant.isOut || current_ + 1 == rounds_.size()) game_.People().Find(player)->cupFee = 0;
    }
}

/// Clients take a round for over once its end has passed.
void Tournaments::EndRound(Round& round) {
    std::vector<std::int64_t> winners;
    for (const Duel& duel : round.duels) winners.push_back(duel.winner);
    round.isActive = false;
    round.end = Now() - 1;
    if (++current_ < rounds_.size()) {
        PlanFrom(current_, Now() + times.pause.count());
        Draw(winners);
    } else if (Find(winners.front())->isPerson) {
        Account& winner = *game_.People().Find(winners.front());
        winner.coins += PrizeCoins;
        winner.credits += PrizeCredits;
    }
    for (const Entrant& entrant : entrants_)
        if (entrant.isPerson) TellStanding(*game_.People().Find(entrant.account));
}

bool Tournaments::Tell(const News& news) {
    const Account& account = *game_.People().Find(news.account);
    if (!news.hasWon) return game_.Tell(account, "tournament.loseRound", {});
    if (IsOver()) return game_.Tell(account, "tournament.winTournament", {});
    const Round& round = rounds_[current_];
    const std::int64_t next = round.isActive ? round.end + times.pause.count() : round.start;
    return game_.Tell(account, "tournament.winRound", {{"nextRound", game_.Options().clockStart + next}});
}

void Tournaments::TellStanding(const Account& account) {
    game_.Tell(account, "tournament.next", IsOver() ? Object() : StandingOf(account).Put("tournament", Describe()));
}

// The players

Tournaments::Entrant* Tournaments::Find(std::int64_t account) {
    const auto found = std::ranges::find(entrants_, account, &Entrant::account);
    return found == entrants_.end() ? nullptr : &*found;
}

Tournaments::Duel* Tournaments::FindDuel(std::int64_t account) {
    if (IsOver() || !rounds_[current_].isActive) return nullptr;
    auto& duels = rounds_[current_].duels;
    const auto found = std::ranges::find_if(duels, [=](const Duel& duel) { return duel.Has(account); });
    return found == duels.end() ? nullptr : &*found;
}

std::string Tournaments::TokenOf(const Duel& duel) const {
    return "cup " + std::to_string(rounds_[current_].id) + " " + std::to_string(duel.players[0]);
}

void Tournaments::Join(Account& account) {
    const bool hasBegun = IsOver() || current_ > 0 || rounds_[0].isActive;
    if (hasBegun || Find(account.id) || entrants_.size() == kPlaces || account.coins < Cost) return;
    account.coins -= Cost;
    account.cupFee = Cost;
    entrants_.push_back({account.id, true});
}

std::optional<GameServerObject> Tournaments::Play(Account& account) {
    Duel* const duel = FindDuel(account.id);
    if (!duel || duel->winner != 0) return Object{{"error", Object{{"message", "There is no match for you now"}}}};
    const std::int64_t other = duel->players[duel->players[0] == account.id ? 1 : 0];
    const bool isAlone = !Find(other)->isPerson;
    MatchRoom* const match = game_.SitDown(account, {.seats = 2, .bet = 0}, TokenOf(*duel));
    if (match) match->Await(kPatience);
    if (match && isAlone && match->HasFreeSeat()) match->Seat(*game_.People().Find(other));
    return std::nullopt;  // being taken there is the answer
}

void Tournaments::OnMatchEnded(const Account& account, bool hasWon) {
    Duel* const duel = FindDuel(account.id);
    const MatchRoom* const match = game_.FindMatch(account);
    if (!duel || duel->winner != 0 || !match || match->Token() != TokenOf(*duel)) return;
    Decide(*duel, duel->players[(duel->players[0] == account.id) == hasWon ? 0 : 1]);
}

// As clients read it

GameServerObject Tournaments::Describe() const {
    const std::int64_t zero = game_.Options().clockStart;
    GameServerArray rounds;
    for (const Round& round : rounds_)
        rounds.Add(Object{
            {"id", round.id}, {"start", zero + round.start}, {"end", zero + round.end}, {"active", round.isActive}});
    const auto benefit = [](const char* what, std::int64_t amount) {
        return Object{{"t", 2}, {"de", what}, {"int", std::int32_t(amount)}, {"amount", 1}};
    };
    return {{"title", "Tournament.GardenCup"},
            {"description", "Tournament.GardenCup.Rules"},
            {"maxPlayers", std::int32_t(kPlaces)},
            {"countPlayers", std::int32_t(entrants_.size())},
            {"inscriptionCost", Cost},
            {"prize", GameServerArray::Of(benefit("lobby.coins", PrizeCoins), benefit("lobby.credits", PrizeCredits))},
            {"rounds", rounds},
            {"config", Object{{"inscriptionCurrency", 0}}}};
}

/// Who has won the match of this round has nothing to play until the next one.
GameServerObject Tournaments::StandingOf(const Account& account) {
    const Entrant* const entrant = Find(account.id);
    const Duel* const duel = FindDuel(account.id);
    const bool isIn = entrant && !entrant->isOut;
    const bool hasWon = isIn && (IsOver() || (duel && duel->winner == account.id));
    return {{"joined", entrant != nullptr}, {"playing", isIn}, {"winner", hasWon}, {"free", false}};
}

GameServerArray Tournaments::DuelsOf(std::int32_t id) const {
    GameServerArray duels;
    const auto round = std::ranges::find(rounds_, id, &Round::id);
    if (round == rounds_.end()) return duels;
    for (const Duel& duel : round->duels) {
        GameServerArray players;
        for (const std::int64_t player : duel.players) {
            const Account& account = *game_.People().Find(player);
            players.Add(Object{{"idUser", player},
                               {"nickname", account.nickname},
                               {"level", std::int32_t(account.Level())},
                               {"winner", duel.winner == player}});
        }
        duels.Add(Object{{"players", players}});
    }
    return duels;
}

}  // namespace sandbox
