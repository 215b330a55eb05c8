#pragma once

#include <string>

namespace engine {
class Component;
class SceneObject;
}  // namespace engine

namespace KestrowLib::Utils {

/// The place of the object in its scene, "null" for none.
std::string GetDisplayName(const engine::SceneObject* obj);

/// At the end of the frame, or after so many seconds, with a line in the log for whoever looks for a vanished object.
/// False for an object that is gone already.
bool Destroy(engine::SceneObject* obj, float time = 0);
bool Destroy(engine::Component* obj);

}  // namespace KestrowLib::Utils
