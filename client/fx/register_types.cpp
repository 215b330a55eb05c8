#include "client/fx/register_types.h"

#include "client/core/ioc/bucket.h"
#include "client/fx/animation_player.h"
#include "client/fx/animation_sequence_service.h"
#include "client/fx/skeleton_tintable_object.h"
#include "client/fx/sound_manager.h"

void RegisterFxTypes() {
    auto& types = engine::TypeRegistry::Instance();
    types.Add(engine::TypeOf<Kestrow::SDK::Animation::AnimationSequenceInitializer>());
    types.Add(engine::TypeOf<Kestrow::SDK::Animation::SkeletonAnimationPlayer>());
    types.Add(engine::TypeOf<Kestrow::Tintable::SkeletonTintableObject>());
}

void RegisterFxServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace TandrelRudivirod::Application::Shouter;
    services.Add<ISoundManager, SoundManager>();
}
