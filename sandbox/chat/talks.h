#pragma once

#include <chrono>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <random>
#include <string>
#include <utility>
#include <vector>

#include "engine/data/value.h"
#include "engine/net/game_server_object.h"
#include "sandbox/game_server/flood_guard.h"

namespace sandbox {

struct Account;
class GameServer;
class MatchRoom;

/// What players say: to everybody in the lobby, at their table, or to one other. Each hears their own words, too. Some
/// guests of the lobby, and the bots at the tables, answer.
class Talks {
public:
    explicit Talks(GameServer& game);
    /// Whoever has thought about an answer gives it.
    void Update();

    struct Line {
        std::int64_t from = 0;
        std::int64_t time = 0;  ///< no two of a talk have the same
        std::string text{};
        engine::GameServerObject meta = nullptr;
    };
    /// All that two accounts have said to one another, the oldest first.
    std::deque<Line>& Between(std::int64_t one, std::int64_t other);
    /// Somebody who isn't connected says something to an account.
    void Write(std::int64_t from, const std::string& name, const Account& to, const std::string& text,
               const engine::GameServerObject& meta = nullptr);

    /// The last lines of each talk, for the next start of the servers.
    engine::ValueList Keep() const;
    void Recall(const engine::ValueList& kept);
    /// When two have last spoken to one another.
    std::int64_t LastWords() const { return lastWords_; }

    /// A bot says something at its table.
    void Say(const MatchRoom& match, const Account& bot, const std::string& text, const engine::GameServerObject& meta);

    /// What the house has written elsewhere, to everybody in the lobby.
    void TellNews();

    struct Report {
        std::int64_t from;
        std::string complaint, talk;
    };
    std::vector<Report> reports;

private:
    using Params = engine::GameServerObject;
    /// Who says it, as others see them.
    struct Speaker {
        std::int64_t id;
        std::string name, country;
        engine::GameServerArray benefits;
    };
    struct Saying {
        std::string text, language;
        Params meta;
    };

    void OnMessage(const Account& account, const Params& params);
    Params ListOf(const Account& account);
    Params HistoryOf(const Account& account, const Params& params);
    static bool IsDecent(const Saying& saying);

    void SayToAll(const Speaker& speaker, const Saying& saying, const MatchRoom* match);
    void SayTo(const Speaker& speaker, const Saying& saying, std::int64_t receiver);
    void LetGuestsIn();
    void LetGuestsAnswer(const Account& account, const Saying& saying, std::int64_t receiver);
    void LetBotAnswer(const Account& account, const Saying& saying);
    void Later(std::chrono::milliseconds time, std::function<void()> what);
    std::int64_t NextTime();

    GameServer& game_;
    std::mt19937 random_;
    std::map<std::pair<std::int64_t, std::int64_t>, std::deque<Line>> talks_;
    std::map<std::int64_t, std::int64_t> lastPublic_;  ///< when each account has last spoken to all
    FloodGuard floods_{10, std::chrono::seconds(5)};
    std::map<std::pair<std::int64_t, std::int64_t>, std::size_t> said_;  ///< lines of a guest to a player, or to all
    std::multimap<std::chrono::milliseconds, std::function<void()>> later_;
    std::int64_t lastTime_ = 0, lastWords_ = 0;
    bool areGuestsHere_ = false;
    std::chrono::milliseconds nextNews_{0};
};

}  // namespace sandbox
