#pragma once

#include "engine/base/tracked.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// What the player has set goes to the backend. False when a bad line has taken longer than so many seconds.
engine::Task<bool> SaveSettings(double patience = 3);

/// Forgets who plays, and leads to the login. The settings are saved before: the next one to play may be somebody else.
engine::Task<> LogOut();
/// Asks first. The question goes away with who asks.
void AskToLogOut(const engine::Tracked& asker);

}  // namespace KestrowLib
