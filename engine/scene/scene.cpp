#include "engine/scene/scene.h"

#include "engine/scene/scene_object.h"

namespace engine {

SceneObject* Scene::Find(std::string_view path) const {
    const std::size_t slash = path.find('/');
    for (const auto& root : roots_) {
        if (root->Name() != path.substr(0, slash)) continue;
        if (slash == std::string_view::npos) return root.get();
        if (SceneObject* found = root->FindChild(path.substr(slash + 1))) return found;
    }
    return nullptr;
}

}  // namespace engine
