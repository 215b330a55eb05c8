/*
 * Makes the scene types of this folder known to the type registry and binds the sound manager to
 * its interface, through two functions that the subsystem's record holds.
 */
#include "client/core/ioc/bucket.h"
#include "client/fx/animation_player.h"
#include "client/fx/animation_sequence_service.h"
#include "client/fx/skeleton_tintable_object.h"
#include "client/fx/sound_manager.h"
#include "client/subsystems.h"
#include "engine/types/type_of.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    using namespace Kestrow::SDK::Animation;
    types.Add<AnimationSequenceInitializer, SkeletonAnimationPlayer, Kestrow::Tintable::SkeletonTintableObject>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace TandrelRudivirod::Application::Shouter;
    services.Add<ISoundManager, SoundManager>();
}

}  // namespace

// Named members must stand in the order in which Subsystem declares them.
const Subsystem Subsystems::Fx{.addTypes = AddTypes, .addServices = AddServices};
