/*
 * Finds scene objects by name, below a parent or through the application's scenes.
 */
#include "client/screens/legacy_ui/node/children.h"

#include "engine/app/application.h"

namespace KestrowLib::Children {

engine::SceneObject* Find(AnyObject parent, std::string_view name) {
    if (!parent) return nullptr;
    if (engine::SceneObject* found = parent->FindChild(name)) return found;
    // Depth first: a match three levels down in the first child beats one two levels down in the
    // second.
    for (const auto& child : parent->Children())
        if (engine::SceneObject* found = Find(*child, name)) return found;
    return nullptr;
}

engine::SceneObject* FindInScenes(std::string_view name) {
    return engine::Application::Current().Scenes().FindObject(name);
}

}  // namespace KestrowLib::Children
