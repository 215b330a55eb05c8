/*
 * Looks down a scene tree for a visible object that things can fly to, and pulls an emitter's
 * particles towards a place, one bounded step per call. The two functions share no state.
 */
#include "client/screens/fx/effects/particle_flight.h"

#include "client/base/core/extensions/scene_object_utilities.h"

namespace KestrowLib::ParticleFlight {
namespace {

engine::Transform* Find(engine::SceneObject& object, std::string_view name, bool mustBeInCamera) {
    using namespace Extensions::MiscExt;
    // An inactive object ends the search for its whole branch; otherwise an object is tried before
    // its children.
    if (!object.IsActive()) return nullptr;
    if (object.Name() == name && IsVisible(object) && (!mustBeInCamera || InCamera(object))) return &object.Transform();
    for (const auto& child : object.Children())
        if (auto* found = Find(*child, name, mustBeInCamera)) return found;
    return nullptr;
}

}  // namespace

engine::Transform* FindFirstVisible(engine::SceneObject* parent, std::string_view name, bool mustBeInCamera) {
    return parent ? Find(*parent, name, mustBeInCamera) : nullptr;
}

void Attract(engine::ParticleEmitter& emitter, engine::Vec3 place, float distance) {
    const engine::Transform& space = emitter.Transform();
    const engine::Vec2 target = space.InverseTransformPoint(place).Xy();
    const float scale = std::abs(space.WorldScale().x);
    // Particles move in the emitter's own space, so a distance of 10 at scale 2 is a step of 5.
    const float step = scale > 0 ? distance / scale : 0;
    for (auto& particle : emitter.Particles()) {
        const engine::Vec2 way = target - particle.position;
        const float length = way.Length();
        particle.position = length <= step ? target : particle.position + way * (step / length);
    }
}

}  // namespace KestrowLib::ParticleFlight
