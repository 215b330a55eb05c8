#pragma once

#include <functional>
#include <string>
#include <vector>

#include "tests/lost_answers/game.h"

namespace lost_answers {

/// Something that costs the player money, or brings money, goods or progress, by one call of the servers.
struct Deed {
    using Step = std::function<bool(Game&)>;
    /// False when nothing can be touched within so many seconds.
    using Touch = std::function<bool(Game&, double patience)>;

    std::string name;
    std::string call;  ///< that moves it, see Messenger::Expect
    Step open;         ///< until the button is in sight, also before a second try
    Touch touch;
    std::function<void(Game&)> prepare = [](Game&) {};  ///< the servers, before the program starts
    std::function<void(Game&)> give = [](Game&) {};     ///< what the player needs for it
    bool isForGuests = true;
    /// Each time is another one: another turn, another level. What can be had once is never paid for again.
    bool isAnew = false;
};

/// Whoever adds something that costs money adds a line to the first of these, and to the others for what brings some.
std::vector<Deed> DeedsThatCost();
std::vector<Deed> DeedsThatBring();
std::vector<Deed> DeedsOfProgress();

// Steps that many of them have

Deed::Touch Pressing(const std::string& button);
/// What no finger does twice in a moment: the end of a match, a command of the backend.
Deed::Touch Happening(std::function<void(Game&)> event);
Deed::Step Opening(const std::string& door);
bool IsThere(Game& game);
void WinMatches(Game& game, int count);
void GiveThing(Game& game, std::int32_t item);

}  // namespace lost_answers
