#pragma once

#include "engine/data/value.h"
#include "engine/net/game_server_object.h"

namespace KestrowLib {

/// Game-server data as tables and lists, for records that keep it so. All that it contains is converted too.
class ServerObjectHelpers {
public:
    static engine::Table ToHash(const engine::GameServerObject& object);
    static engine::ValueList ToArrayList(const engine::GameServerArray& array);
    /// The way back, as from JSON: whole numbers are ints where they fit and longs else, all others doubles.
    static engine::GameServerObject FromHash(const engine::Table& table);
};

}  // namespace KestrowLib
