#pragma once

namespace KestrowLib {

/// Tells the log which folders the earlier ones would ask, but nobody has built: what they show is missing.
void LogOpenNeighbours();

}  // namespace KestrowLib
