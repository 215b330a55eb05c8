/*
 * Walks the JSON of a scene for the template paths it names and loads them through the
 * application's assets, waiting for the next frame before each one, the first included. A scene
 * that is missing or doesn't parse yields no paths, and the task ends quietly.
 */
#include "engine/scene/scene_preparation.h"

#include <vector>

#include "engine/app/application.h"
#include "engine/assets/packaged_files.h"
#include "engine/data/json.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/scheduler.h"

namespace engine {
namespace {

// Depth first: an object's own template comes before those of its children. A path named twice is
// listed twice.
void FindTemplates(const Value& value, std::vector<std::string>& found) {
    if (const auto* const list = value.If<ValueList>())
        for (const Value& entry : *list) FindTemplates(entry, found);
    const auto* const object = value.If<Table>();
    if (!object) return;
    if (const auto* const path = (*object)["template"].If<std::string>()) found.push_back(*path);
    for (const char* const below : {"objects", "children"}) FindTemplates((*object)[below], found);
}

}  // namespace

Task<> PrepareScene(std::string name) {
    const auto text = ReadPackagedFile("scenes/" + name + ".json");
    const auto scene = text ? ParseJson(*text) : std::nullopt;
    std::vector<std::string> templates;
    if (scene) FindTemplates(*scene, templates);
    for (const std::string& path : templates) {
        co_await NextFrame();
        Application::Current().Assets().Load<const SceneObject>(path);
    }
}

}  // namespace engine
