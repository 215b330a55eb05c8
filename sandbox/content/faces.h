#pragma once

#include <cstdint>
#include <string>

#include "engine/data/value.h"

namespace sandbox {

/// The face of a player, drawn from his id: always the same one. `parts` is the content of data/faces.json, from which
/// it takes one of each sort. As the text of an SVG, 100 units wide and high.
std::string DrawFace(std::int64_t id, const engine::Table& parts);

}  // namespace sandbox
