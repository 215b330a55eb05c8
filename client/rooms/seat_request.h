#pragma once

#include <string>

#include "engine/net/game_server_object.h"
#include "engine/tasks/task.h"

namespace KestrowLib {

/// Asks the game server for a seat in another room, "room.new" or "room.join": the player waits until they have it, the
/// server has said no, or nothing has come for five seconds, and reads why when it didn't work. True with a seat in a
/// match; the scene follows by itself. One at a time: another request ends at once.
engine::Task<bool> RequestSeat(std::string command, engine::GameServerObject parameters);

}  // namespace KestrowLib
