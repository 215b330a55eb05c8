#pragma once

#include <string>
#include <vector>

#include "tests/lost_answers/deeds.h"

namespace lost_answers {

/// One deed with one fate of its answer, lived through in a game of its own. It is wrong when something is moved again
/// that one had already, when the game goes on believing what isn't so, and when it says that nothing has happened.
class Trial {
public:
    Trial(const Deed& deed, Fate fate)
        : deed_(deed), fate_(fate), isGuest_(deed.isForGuests && fate < Fate::Logout), game_(isGuest_) {}

    /// True when nothing is wrong.
    bool Live();
    /// What the servers moved, what the player read, and with "!!" what is wrong: a line for each.
    const std::string& Report() const { return report_; }

private:
    using Moves = std::vector<Holdings>;

    bool Begin();
    void DoIt();
    void TapOnceMore();
    void LookElsewhere();
    void LetOtherPlay();
    void TryAgain();

    void JudgeMoves();
    void JudgeWords(const std::vector<std::string>& words);
    void JudgeBeliefs();

    void Tell(const std::string& what, const std::string& text);
    void Complain(const std::string& what);

    const Deed& deed_;
    const Fate fate_;
    const bool isGuest_;
    Game game_;
    Moves moves_;
    bool isMeant_ = false;  ///< that one tapped once more: the game had told what the first tap did
    bool isGood_ = true;
    std::string report_;
};

}  // namespace lost_answers
