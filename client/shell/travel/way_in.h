#pragma once

#include "engine/tasks/scheduler.h"

namespace KestrowLib {

/// From a login until the player is in the lobby, or at a table: what can wait that long is asked for then, since the
/// servers' answers for the lobby itself come sooner with fewer requests beside them. Without a login it is at once.
engine::FrameWait AfterTheWayIn();

}  // namespace KestrowLib
