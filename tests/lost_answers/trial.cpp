#include "tests/lost_answers/trial.h"

#include <algorithm>

#include "tests/support/possessions.h"

namespace lost_answers {
namespace {

std::string Join(const std::vector<std::string>& texts) {
    constexpr std::size_t Longest = 160;
    std::string all;
    for (const std::string& text : texts) all += (all.empty() ? "" : " | ") + text.substr(0, Longest);
    std::ranges::replace(all, '\n', ' ');
    return all.empty() ? "nothing" : all;
}
std::string Join(const std::vector<Holdings>& moves) {
    std::vector<std::string> texts;
    for (const Holdings& move : moves) texts.push_back(TextOf(move));
    return Join(texts);
}

/// Both move the same thing the same way.
bool IsSame(const Holdings& a, const Holdings& b) {
    return std::ranges::any_of(a, [&](const auto& change) {
        const auto other = b.find(change.first);
        return other != b.end() && (other->second > 0) == (change.second > 0);
    });
}
bool HasSame(const std::vector<Holdings>& moves, const Holdings& move) {
    return std::ranges::any_of(moves, [&](const Holdings& other) { return IsSame(other, move); });
}
bool IsPayment(const Holdings& move) {
    return std::ranges::any_of(move, [](const auto& change) {
        const auto& [name, amount] = change;
        if (name == "stake") return amount > 0;
        return amount < 0 && (name == "coins" || name == "credits" || name == "pet experience");
    });
}

}  // namespace

bool Trial::Live() {
    if (Begin()) DoIt();
    return isGood_;
}

bool Trial::Begin() {
    deed_.prepare(game_);
    game_.Start();
    if (!(isGuest_ ? game_.Enters() : game_.LogsIn("Facebook"))) return Complain("can't come in"), false;
    game_.Account().coins = game_.Account().petExperience = 100'000;
    game_.Account().credits = 5'000;
    deed_.give(game_);
    game_.Watch(2);
    if (!deed_.open(game_)) return Complain("doesn't open"), false;
    game_.Watch(1);
    return true;
}

void Trial::DoIt() {
    game_.TakeWords();
    game_.TakeMoves();
    game_.messenger.Expect(deed_.call, fate_);
    if (!deed_.touch(game_, 20)) return Complain("can't be touched: " + Join(game_.TakeWords()));
    if (IsRetried(fate_)) TapOnceMore();
    if (fate_ >= Fate::Close) LookElsewhere();
    if (fate_ == Fate::Other) return LetOtherPlay();
    game_.Watch(fate_ == Fate::Late ? 80 : 15);
    if (fate_ == Fate::Leave && !game_.Leaves()) Complain("can't leave the match");

    moves_ = game_.TakeMoves();
    Tell("moved", Join(moves_) + "  (" + std::to_string(game_.messenger.Arrived()) + " calls)");
    JudgeMoves();
    JudgeWords(game_.TakeWords());
    JudgeBeliefs();
    if (IsRetried(fate_)) TryAgain();
}

void Trial::TapOnceMore() {
    game_.Watch(0.3, [this] {
        isMeant_ = game_.HasMoved() && test_support::Possessions(game_).FindMisjudgedPrices().empty();
        return deed_.touch(game_, 0);
    });
}

/// While the answer is on its way.
void Trial::LookElsewhere() {
    game_.Watch(8, [this] { return game_.messenger.Arrived() > 0; });
    game_.server.Options().tables["TWO"].bet = 0;  // only the deed is to cost
    if (fate_ == Fate::Leave) game_.SitDown();
    for (int i = 0; fate_ == Fate::Close && i < 2; ++i) {
        game_.TakeBackKey();
        game_.Watch(0.5);
    }
    if (fate_ < Fate::Logout) return;
    game_.LogOut();
    const std::int64_t me = game_.me;
    if (fate_ == Fate::Logout && (!game_.LogsIn("Facebook") || game_.me != me)) Complain("can't come back");
}

void Trial::LetOtherPlay() {
    const std::int64_t doer = game_.me;
    if (!game_.LogsIn("Guest") || game_.me == doer) return Complain("no guest can play");
    game_.TakeMoves();
    game_.Watch(15);
    if (const Moves moves = game_.TakeMoves(); !moves.empty()) Complain("the guest has " + Join(moves));
    JudgeBeliefs();
    Tell("reads", Join(game_.TakeWords()));
}

void Trial::TryAgain() {
    game_.TakeWords();
    game_.TakeMoves();
    game_.messenger.Rest();
    const bool isDone = deed_.touch(game_, 1) || (deed_.open(game_) && deed_.touch(game_, 6));
    game_.Watch(12);
    const Moves moves = game_.TakeMoves();
    Tell("again", (isDone ? Join(moves) : "can't") + "  reads: " + Join(game_.TakeWords()));
    for (const Holdings& move : moves)
        if (!deed_.isAnew && HasSame(moves_, move)) Complain("a second try moves again: " + TextOf(move));
}

void Trial::JudgeMoves() {
    if (isMeant_ || game_.payments > 1) return;
    for (auto move = moves_.begin(); move != moves_.end(); ++move) {
        const bool isMatter = !deed_.isAnew || IsPayment(*move);
        if (isMatter && HasSame({moves_.begin(), move}, *move)) Complain("moved twice: " + TextOf(*move));
    }
}

void Trial::JudgeWords(const std::vector<std::string>& words) {
    Tell("reads", Join(words));
    if (moves_.empty() || fate_ == Fate::Unheard) return;
    for (const std::string& text : words)
        for (const char* const untrue : {"try again", "lost nothing"})
            if (text.find(untrue) != text.npos) Complain("it has worked, and one reads: " + text);
}

void Trial::JudgeBeliefs() {
    auto wrong = game_.Disagreements(fate_ == Fate::Late ? 20 : 60);
    if (!wrong.empty() && !IsRetried(fate_)) {  // what nobody looks at may be old
        deed_.open(game_);
        wrong = game_.Disagreements(5);
    }
    for (const std::string& belief : wrong) Complain(belief);
}

void Trial::Tell(const std::string& what, const std::string& text) {
    std::string title = deed_.name + " " + FateNames[int(fate_)] + " ";
    title.resize(std::max<std::size_t>(title.size(), 28), ' ');
    report_ += title + what + std::string(std::max<std::size_t>(what.size(), 7) - what.size(), ' ') + text + "\n";
}

void Trial::Complain(const std::string& what) {
    isGood_ = false;
    Tell("!!", what);
}

}  // namespace lost_answers
