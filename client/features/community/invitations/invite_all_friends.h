#pragma once

#include <string>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/tasks/task.h"

namespace KestrowLib::InviteAllFriends {

/// The ids of friends in a list of the social network.
std::vector<std::string> ReadIds(const std::string& json);
/// The friends who don't play yet. Nobody for players who aren't logged in there.
engine::Task<std::vector<std::string>> Load();

/// In the same order, as many in each group as the network invites at once.
std::vector<std::vector<std::string>> Group(const std::vector<std::string>& friends);

/// Asks the player for one group, once the former question is answered. True when somebody was invited.
engine::Task<bool> Send(std::vector<std::string> group);

/// Asks the player for one invitation after the other. `onAsked` is called after the last question, `onInvited` once
/// the player is done, with the number of questions, when somebody was invited. Whoever started this may be gone by
/// then.
engine::Task<> Run(std::vector<std::string> friends, engine::Delegate<void()> onAsked,
                   engine::Delegate<void(int invitations)> onInvited);

}  // namespace KestrowLib::InviteAllFriends
