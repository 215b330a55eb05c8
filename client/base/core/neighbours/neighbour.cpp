/*
 * Writes one line to the engine's log, naming the given interface by its readable type name.
 */
#include "client/base/core/neighbours/neighbour.h"

#include "engine/console/console.h"
#include "engine/types/type_of.h"

namespace KestrowLib {

void LogLateNeighbour(const std::type_info& neighbour) {
    engine::Log("Somebody asked for " + engine::ReadableTypeName(neighbour) + " before it was there");
}

}  // namespace KestrowLib
