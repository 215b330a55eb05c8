/*
 * Enters three component types in the engine's registry, and the sound manager in a bucket of
 * services.
 */
#include "client/fx/register_types.h"

#include "client/core/ioc/bucket.h"
#include "client/fx/animation_player.h"
#include "client/fx/animation_sequence_service.h"
#include "client/fx/skeleton_tintable_object.h"
#include "client/fx/sound_manager.h"

void RegisterFxTypes() {
    using namespace Kestrow::SDK::Animation;
    engine::TypeRegistry::Instance()
        .Add<AnimationSequenceInitializer, SkeletonAnimationPlayer, Kestrow::Tintable::SkeletonTintableObject>();
}

void RegisterFxServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace TandrelRudivirod::Application::Shouter;
    // Bound to its interface, so users ask for ISoundManager and needn't know the class.
    services.Add<ISoundManager, SoundManager>();
}
