#pragma once

namespace KestrowLib {

/// Tells the log which folders the earlier ones would ask, but nobody has built: what they show is missing. And which
/// came too late for somebody who asked.
void LogOpenNeighbours();

}  // namespace KestrowLib
