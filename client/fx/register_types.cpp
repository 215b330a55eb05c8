#include "client/fx/register_types.h"

#include "client/core/ioc/bucket.h"
#include "client/fx/animation_player.h"
#include "client/fx/sound_manager.h"

void RegisterFxTypes() {
    engine::TypeRegistry::Instance().Add(engine::TypeOf<Kestrow::SDK::Animation::SkeletonAnimationPlayer>());
}

void RegisterFxServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace TandrelRudivirod::Application::Shouter;
    services.Add<ISoundManager, SoundManager>();
}
