#pragma once

namespace engine {

/// Makes the engine's components known to scene files. Call it once, before the first scene is loaded.
void RegisterEngineTypes();

}  // namespace engine
