#include "engine/scene/expected_parts.h"

#include <string>

#include "engine/console/console.h"
#include "engine/scene/scene_object.h"

namespace engine {

bool ExpectParts(const SceneObject& object, std::initializer_list<std::string_view> names) {
    std::string missing;
    for (const std::string_view name : names)
        if (!object.FindChild(name) && !object.FindDescendant(name)) missing += " " + std::string(name);
    if (!missing.empty()) LogError("'" + object.Path() + "' lacks parts that are looked for by name:" + missing);
    return missing.empty();
}

}  // namespace engine
