#pragma once

// What the base classes use of client/legacy_ui, the widgets of the older screens.

namespace engine {
class SceneObject;
class Type;
}  // namespace engine

namespace KestrowLib {

/// The component class that the objects of the older managers carry besides the manager. None until client/legacy_ui
/// names its own.
inline const engine::Type* nodeClass = nullptr;

}  // namespace KestrowLib
