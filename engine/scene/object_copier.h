#pragma once

#include <memory>

namespace engine {

class SceneObject;

/// A copy of the tree that belongs to no scene and sleeps. Described fields are copied; references inside the original
/// point into the copy.
std::shared_ptr<SceneObject> CopyTree(const SceneObject& original);

}  // namespace engine
