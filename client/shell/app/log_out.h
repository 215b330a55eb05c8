#pragma once

#include "engine/base/tracked.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// What the player has set goes to the backend. Ends when it is there, or when a bad line has taken too long.
engine::Task<> SaveSettings();

/// Forgets who plays, and leads to the login. The settings are saved before: the next one to play may be somebody else.
engine::Task<> LogOut();
/// Asks first. The question goes away with who asks.
void AskToLogOut(const engine::Tracked& asker);

}  // namespace KestrowLib
