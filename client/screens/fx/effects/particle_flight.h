#pragma once

#include <string_view>

#include "engine/anim/particles.h"
#include "engine/scene/transform.h"

/// Particles on their way to something else on the screen.
namespace KestrowLib::ParticleFlight {

/// The first active object of that name from this one down that a camera sees, or none.
engine::Transform* FindFirstVisible(engine::SceneObject* parent, std::string_view name, bool mustBeInCamera = false);

/// Takes all of them closer to a place in the world, by so much at most.
void Attract(engine::ParticleEmitter& emitter, engine::Vec3 place, float distance);

}  // namespace KestrowLib::ParticleFlight
