#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "tests/lost_answers/fates.h"
#include "tests/lost_answers/holdings.h"
#include "tests/support/started_game.h"

namespace lost_answers {

/// The whole game, and somebody who presses its buttons, reads its words and says yes whenever it asks something.
class Game : public test_support::StartedGame {
public:
    /// A guest whom the device knows, or somebody who has yet to log in.
    explicit Game(bool isKnownGuest);
    ~Game() override;

    /// Until the lobby can be used. From then on `me` is whoever plays.
    bool Enters();
    void LogOut();
    /// By a button of the login scene. A match that has gone on meanwhile is left.
    bool LogsIn(const std::string& button);
    /// The match, if there is one, for the lobby.
    bool Leaves();

    /// Goes on for so long, or until the condition holds: then it answers true.
    bool Watch(
        double seconds, const std::function<bool()>& isOver = [] { return false; });
    /// The first button of that name, or with that end of its path, as soon as it can be pressed.
    bool Press(const std::string& button, double seconds = 20);
    /// The same, if it can be pressed now.
    bool TapSeen(const std::string& button);
    void TakeBackKey();

    /// What the player has read since the last call, each once.
    std::vector<std::string> TakeWords();
    /// What the servers have given and taken since then, one after the other.
    std::vector<Holdings> TakeMoves();
    bool HasMoved() const { return !moves_.empty(); }

    sandbox::PlayerRecord& Record() { return *backend.Players().FindByAccount(me); }
    sandbox::Account& Account() { return *server.People().Find(me); }
    Holdings Held() { return HoldingsOf(*this, me); }
    /// What the game believes and the servers don't know, once it had so long to find out.
    std::vector<std::string> Disagreements(double patience);

    std::int64_t me = 0;
    int payments = 0;  ///< of real money that the player has agreed to
    Messenger messenger{*this};

private:
    void Read();
    void Count();
    void AnswerQuestions();

    Holdings held_;
    std::vector<Holdings> moves_;
    std::vector<std::string> words_;
    std::set<std::string> read_;
};

}  // namespace lost_answers
