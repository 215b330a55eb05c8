#pragma once

#include <optional>
#include <string>

#include "engine/base/ref.h"
#include "engine/math/rect.h"
#include "engine/scene/scene_object.h"

namespace Kestrow::SDK::Tutorial {

/// Something on the screen that a step speaks of. It may not be there yet, go and come back; each time it is looked for
/// by its name, or by the end of its path. "/.." behind that means the object in which it lies:
///   "Room 0/Play", "SelectableCircle/.." (whatever has such a circle just now)
class StepTarget {
public:
    explicit StepTarget(std::string path) : path_(std::move(path)) {}

    const std::string& Path() const { return path_; }
    /// None while nobody can see it.
    engine::SceneObject* Find();
    /// Where it is in the world. What moves by itself where it stands doesn't move this.
    std::optional<engine::Rect> Area();

    /// What a finger on its middle would reach, if that is the object itself, or the board on which it stands. None
    /// while something covers it, and while it takes no taps.
    engine::SceneObject* FindTouched();
    /// Somebody hears of touches on it. Everything else is there to be looked at.
    bool AnswersTouches();

private:
    std::string path_;
    engine::Ref<engine::SceneObject> object_;
    engine::Rect area_;  ///< when it was found
    engine::Vec3 place_;
};

/// By such a path, also while there is nothing of it to be seen.
engine::SceneObject* FindByPath(std::string_view path);

/// The object itself, or something below it.
bool IsWithin(const engine::SceneObject& object, const engine::SceneObject& tree);

}  // namespace Kestrow::SDK::Tutorial
