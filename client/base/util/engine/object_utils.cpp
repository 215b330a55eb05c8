#include "client/base/util/engine/object_utils.h"

#include "client/base/core/diagnostics/kw_log.h"
#include "engine/audio/audio_source.h"
#include "engine/scene/scene_object.h"
#include "engine/tasks/scheduler.h"

namespace KestrowLib::Utils {
namespace {

template <class Object, class Function>
bool DestroyLogged(const Object* object, const engine::Type& type, Function destroy) {
    try {
        KWLog::L(CommonLogCategories::TrackDestroys)(
            "Destroy Obj {0} [{1}]", [&] { return GetDisplayName(object); }, type.FullName());
        destroy();
        return true;
    } catch (...) {
        KWLog::F(CommonLogCategories::TrackDestroys, std::current_exception())("Failed to destroy obj");
        return false;
    }
}

}  // namespace

std::string GetDisplayName(const engine::SceneObject* obj) { return obj && !obj->IsDestroyed() ? obj->Path() : "null"; }
std::string GetDisplayName(const engine::Component* obj) {
    if (!obj || obj->IsDestroyed()) return "null";
    const auto* sound = dynamic_cast<const engine::AudioSource*>(obj);
    if (!sound) return obj->Object().Name();
    return obj->Object().Path() + ":" + (sound->Clip() ? sound->Clip()->Name() : "No clip");
}

bool Destroy(engine::SceneObject* obj, float time) {
    if (!obj || obj->IsDestroyed()) return false;
    return DestroyLogged(obj, engine::TypeOf<engine::SceneObject>(), [&] { obj->Destroy(time); });
}

bool Destroy(engine::Component* obj, float time) {
    if (!obj || obj->IsDestroyed()) return false;
    return DestroyLogged(obj, obj->GetType(), [&] {
        if (time <= 0) return engine::SceneObject::Destroy(*obj);
        engine::TaskScheduler::Current().Call(time, [component = engine::Ref<engine::Component>(obj)] {
            if (component) engine::SceneObject::Destroy(*component);
        });
    });
}

void LogUnload(const std::string& name, const std::type_info& type) {
    KWLog::L(CommonLogCategories::TrackDestroys)("Unload Obj {0} [{1}]", name, engine::ReadableTypeName(type));
}

}  // namespace KestrowLib::Utils
