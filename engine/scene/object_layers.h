#pragma once

#include <string>
#include <string_view>

namespace engine {

/// The names of the layers that scene objects lie on, see SceneObject::Layer. 0 is "Default"; every other name gets the
/// next free number when it is first asked for, and keeps it for the whole run.
class ObjectLayers {
public:
    static int NumberOf(std::string_view name);
    /// Empty for a number without a name.
    static std::string NameOf(int number);
};

}  // namespace engine
