#pragma once

#include <string>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/tasks/task.h"

namespace KestrowLib::InviteAllFriends {

/// Those of the social network who don't play yet. Nobody for players who aren't logged in there.
engine::Task<std::vector<std::string>> Load();

/// Asks the player for one invitation after the other. `onAsked` is called after the last question; whoever started
/// this may be gone by then. The game server hears of it when at least one of them went out.
engine::Task<> Run(std::vector<std::string> friends, engine::Delegate<void()> onAsked);

}  // namespace KestrowLib::InviteAllFriends
