#pragma once

#include <cstdint>

#include "engine/base/delegate.h"

/// What the start of the game asks of the device.
namespace KestrowLib::ApplicationHelpers {

/// So many megabytes are free where the game keeps its data, and it can write there. Nothing is always free.
bool CheckAvailableDiskSpace(std::int64_t megabytes);
/// Otherwise also tells the player, who may try again once there is more.
bool CheckAvailableDiskSpaceWithError(std::int64_t megabytes, engine::Delegate<void()> onRetry);

}  // namespace KestrowLib::ApplicationHelpers
