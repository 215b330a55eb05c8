/*
 * Destroys scene objects and components with a line in the log. Both overloads turn away what is
 * null or already destroyed, then pass the deed itself to DestroyLogged().
 */
#include "client/util/engine/object_utils.h"

#include "client/core/diagnostics/kw_log.h"
#include "engine/scene/scene_object.h"

namespace KestrowLib::Utils {
namespace {

template <class Function>
bool DestroyLogged(const engine::SceneObject& object, const std::string& className, Function destroy) {
    // Logged before the deed, while the object still has its path.
    KWLog::L(CommonLogCategories::TrackDestroys)(
        "Destroy Obj {0} [{1}]", [&] { return object.Path(); }, className);
    // No exception gets out to the caller: it is logged, and the answer is false.
    try {
        destroy();
        return true;
    } catch (...) {
        KWLog::F(CommonLogCategories::TrackDestroys, std::current_exception())("Failed to destroy obj");
        return false;
    }
}

}  // namespace

std::string GetDisplayName(const engine::SceneObject* obj) { return obj && !obj->IsDestroyed() ? obj->Path() : "null"; }

bool Destroy(engine::SceneObject* obj, float time) {
    if (!obj || obj->IsDestroyed()) return false;
    return DestroyLogged(*obj, engine::TypeOf<engine::SceneObject>().FullName(), [&] { obj->Destroy(time); });
}

bool Destroy(engine::Component* obj) {
    if (!obj || obj->IsDestroyed()) return false;
    // The path is that of the object which carries the component, the class name that of the
    // component.
    return DestroyLogged(obj->Object(), obj->GetType().FullName(), [&] { engine::SceneObject::Destroy(*obj); });
}

}  // namespace KestrowLib::Utils
