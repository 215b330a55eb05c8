#include "engine/scene/event_call.h"

#include "engine/console/console.h"
#include "engine/scene/scene_object.h"

namespace engine {

void EventCall::Run(const Type& type, const void* value) const {
    const auto runOn = [&](Tracked& part, const Type& partType) {
        const Member* found = partType.FindMember(member);
        if (!found || !found->write || (found->type != &type && found->kind != MemberKind::Operation)) return false;
        found->write(found->declaringType->Cast(&part), value);
        return true;
    };
    const auto complain = [&](const std::string& name) {
        LogError("'" + name + "' has no '" + member + "' for an event of type " + type.Name());
    };
    if (asset && !runOn(*asset, *Type::OfObject(*asset))) complain(asset->Name());
    SceneObject* const object = target.Get();
    if (!object || runOn(*object, TypeOf<SceneObject>())) return;
    for (const auto& component : object->Components())
        if (runOn(*component, component->GetType())) return;
    complain(object->Path());
}

}  // namespace engine
