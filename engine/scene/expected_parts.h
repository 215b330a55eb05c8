#pragma once

#include <initializer_list>
#include <string_view>

namespace engine {

class SceneObject;

/// The names that code looks up below an object are a promise of its template. Whoever relies on many asks once, when
/// the object wakes, and one line of the log names those that are missing; false then. Names at any depth, or paths
/// from here:
///   ExpectParts(Object(), {"RouletteBody", "RouletteFlipper", "Buttons/Spin"});
bool ExpectParts(const SceneObject& object, std::initializer_list<std::string_view> names);

}  // namespace engine
