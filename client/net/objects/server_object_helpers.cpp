/*
 * Copies server objects and arrays into the engine's tables and lists, converting each entry with
 * ToValue; empty input gives an empty result.
 */
#include "client/net/objects/server_object_helpers.h"

namespace KestrowLib {

engine::Table ServerObjectHelpers::ToHash(const engine::GameServerObject& object) {
    engine::Table table;
    for (const auto& [key, value] : object) table.Set(key, value.ToValue());
    return table;
}

engine::ValueList ServerObjectHelpers::ToArrayList(const engine::GameServerArray& array) {
    engine::ValueList list;
    for (const auto& value : array) list.push_back(value.ToValue());
    return list;
}

}  // namespace KestrowLib
