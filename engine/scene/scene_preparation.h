#pragma once

#include <string>

#include "engine/tasks/task.h"

namespace engine {

/// Loads the templates that a scene names, one a frame, so that the scene opens sooner: for a moment in which the
/// player is about to go there, and nothing else is to do.
Task<> PrepareScene(std::string name);

}  // namespace engine
