#pragma once

#include <array>
#include <chrono>
#include <cstdint>
#include <string>
#include <vector>

#include "engine/base/random.h"
#include "engine/net/game_server_object.h"

namespace sandbox {

struct Account;
class GameServer;

/// A cup for eight, one after the other for as long as the sandbox runs. People join until the first round begins,
/// those who live here take the other places; whoever wins goes on. A round lasts until its last match is over. Who
/// doesn't come to a match, or leaves it, has lost it; those who still play elsewhere are waited for.
class Tournaments {
public:
    explicit Tournaments(GameServer& game);
    void Update();

    struct Times {
        std::chrono::milliseconds inscription{60'000}, pause{20'000};
        std::chrono::milliseconds round{480'000};  ///< in which everybody has to begin
        std::chrono::milliseconds rest{180'000};   ///< before the next cup
    };
    Times times;

    static constexpr std::int64_t Cost = 100, PrizeCoins = 2'000;
    static constexpr std::int32_t PrizeCredits = 20;

private:
    using Object = engine::GameServerObject;

    struct Entrant {
        std::int64_t account;
        bool isPerson;
        bool isOut = false;
    };
    struct Duel {
        std::array<std::int64_t, 2> players;
        std::int64_t winner = 0;
        bool hasBegun = false;
        bool Has(std::int64_t account) const { return players[0] == account || players[1] == account; }
    };
    struct Round {
        std::int32_t id;
        std::int64_t start, end;
        bool isActive = false;
        std::vector<Duel> duels{};
    };
    struct News {
        std::int64_t account;
        bool hasWon;
    };

    bool IsOver() const { return current_ == rounds_.size(); }
    /// Stands still while the computer sleeps: nobody can come to a match then.
    std::int64_t Now() const;
    void Open();
    void PlanFrom(std::size_t round, std::int64_t start);
    void GoOn();
    void Begin();
    void Draw(const std::vector<std::int64_t>& players);
    void PlayRound(Round& round);
    /// Whether it has begun, and who has won when somebody isn't there.
    void Follow(Duel& duel, Round& round);
    void Decide(Duel& duel, std::int64_t winner);
    void EndRound(Round& round);
    /// False when the player isn't here.
    bool Tell(const News& news);
    /// Asked for, and when a round has ended before its time.
    void TellStanding(const Account& account);

    void OnMatchEnded(const Account& account, bool hasWon);
    std::optional<Object> Play(Account& account);
    void Join(Account& account);
    Entrant* Find(std::int64_t account);
    Duel* FindDuel(std::int64_t account);
    std::string TokenOf(const Duel& duel) const;

    Object Describe() const;
    Object StandingOf(const Account& account);
    engine::GameServerArray DuelsOf(std::int32_t round) const;

    GameServer& game_;
    engine::Random random_;
    std::vector<Entrant> entrants_;
    std::vector<Round> rounds_;
    std::size_t current_ = 0;
    std::vector<News> news_;
    std::int32_t lastRound_ = 0;
};

}  // namespace sandbox
