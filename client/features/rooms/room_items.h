#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "engine/tasks/task.h"

namespace KestrowLib {

/// What the store sells for an option of one's own rooms. Without an id: nothing.
struct RoomItem {
    std::int32_t id = 0;
    std::int64_t price = 0;  ///< in the currency that the game prefers for them
    bool isOwned = false;
};

/// By what it is for. None as long as the store doesn't answer.
engine::Task<std::optional<RoomItem>> FindRoomItem(std::string equipment);

}  // namespace KestrowLib
