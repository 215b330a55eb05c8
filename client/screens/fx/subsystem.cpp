/*
 * Ties the animation, tween, spline, particle and sound classes into the program through one
 * Subsystem value. It supplies three functions: one adds types to the engine's registry, one adds
 * services under their interfaces, and one touches two shared instances at start. Nothing runs
 * when the value is built; whoever holds Subsystems::Fx decides when each function is called.
 */
#include "client/base/core/ioc/bucket.h"
#include "client/screens/content/bundles/bundle_descriptor.h"
#include "client/screens/fx/effects/custom_shader.h"
#include "client/screens/fx/effects/particle_tweener.h"
#include "client/screens/fx/players/animation_presets.h"
#include "client/screens/fx/players/timeline_animation_player.h"
#include "client/screens/fx/sequences/animation_sequence_service.h"
#include "client/screens/fx/sequences/tween_configs.h"
#include "client/screens/fx/sound/audio_manager.h"
#include "client/screens/fx/sound/shouter.h"
#include "client/screens/fx/sound/shouter_bank_from_bundle.h"
#include "client/screens/fx/sound/sound_manager.h"
#include "client/screens/fx/sound/ui_audio_service.h"
#include "client/screens/fx/splines/spline_followers.h"
#include "client/screens/legacy_ui/effects/move_particles.h"
#include "client/screens/legacy_ui/effects/particles_behavior.h"
#include "client/screens/legacy_ui/effects/shine_spawner.h"
#include "client/screens/legacy_ui/effects/sound_nodes.h"
#include "client/screens/legacy_ui/keyed/anim_notify_kinds.h"
#include "client/screens/legacy_ui/keyed/animation_bank.h"
#include "client/screens/legacy_ui/keyed/animation_widget.h"
#include "client/screens/legacy_ui/keyed/editor_components.h"
#include "client/screens/legacy_ui/keyed/keyed_animation_player.h"
#include "client/subsystems.h"
#include "engine/types/type_of.h"

namespace {

// The using-directives stay inside the function, so the many namespaces do not mix in the rest of
// the code. A name declared in more than one of them is ambiguous here unless it is qualified.
void AddTypes(engine::TypeRegistry& types) {
    using namespace Kestrow::SDK;
    using namespace Animation;
    using namespace Tweening::Config;
    using namespace Tweening::Sequencer;
    using namespace KestrowLib;
    // Add takes a list of types, so a new class can join the call of its group. Its declaration
    // has to come in through the includes above.
    types.Add<AnimationDataAsset, AnimationDataCollectionAsset, PlayableDirector, SkeletonAnimationPlayer,
              SkeletonUIAnimationRuntimeHandler, TimelineAnimationPlayer, TimelineNotificationReceiver>();
    types.Add<AnimationSequence, AnimationSequenceInitializer, AnimationSequencesAsset, AnimationTrack,
              ChangeSortingLayerTrack, FadeTrack, SkeletonTrack>();
    types.Add<ColorTweenConfigAsset, PathTweenConfigAsset, Position1DTweenConfigAsset, Position2DTweenConfigAsset,
              Position3DTweenConfigAsset, Punch3DTweenConfigAsset, Rotation3DTweenConfigAsset, Scale1DTweenConfigAsset,
              Scale3DTweenConfigAsset, ShakeTweenConfigAsset, TweenSequencer, TweenSequencerAsset>();
    // Scene files name these by class, as the example at BSpline shows, so an entry can matter
    // even when no C++ code mentions the class. NodeActionFollowSpline is not listed; it is made
    // through its Create function.
    types.Add<BSpline, BSplinePathController, BSplinePlacer, BSplineStepFollow>();
    types.Add<CustomShader, ShaderHUELoop, ShaderPreset, VFX::Particles::ParticleTweener>();
    types.Add<Audio::UIAudioPresetAsset, AudioManager, BundleDescriptor,
              TandrelRudivirod::Application::Shouter::ZuruvevShouterBankBundle>();
    types.Add<ChangeParticleSortingLayer, MoveParticles, ParticleAttractor, ParticlesBehavior, ParticlesManager,
              ParticlesParams, ParticlesSettingsAsset, Shine, ShineSpawner, ShineSpawnPoint>();
    types.Add<AudioClipPlayer, AudioNode, NodeEventPlayShout, NodeEventStopShout, ProgressSoundPlayer>();
    types.Add<AnimationEventManager, AnimationInstance, AnimationManager, KestrowLib::AnimationPlayer,
              AnimationWidgetManager, AnimBundle, KWActionEventTrigger, LockTransfom, ScaleablePosition,
              SpriteAnimationAdapter>();
    types.Add<AnimationSMBehaviour, AnimNotifyActivate, AnimNotifyChangeTriggerCount, AnimNotifyDelayEvent,
              AnimNotifyEnableNotify, AnimNotifyPlayAnim, AnimNotifyPlayAnimClip, AnimNotifyPlayAnimation,
              AnimNotifyPlayLoop, AnimNotifyPlayParticles, AnimNotifyPlayShout, AnimNotifyPlaySound, AnimNotifyPrint,
              AnimNotifySortingLayer, AnimNotifyStopAnim, AnimNotifyStopAnimation, AnimNotifyStopParticles,
              AnimNotifyStopShout, AnimNotifyStopSound, AnimNotifyTrigger>();
}

// Each pair names the interface first and the class behind it second. Swapping an implementation
// changes the second name and leaves code that knows just the interface alone.
void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace TandrelRudivirod::Application::Shouter;
    using namespace Kestrow::SDK::Audio;
    using namespace Kestrow::SDK::Animation;
    services.Add<IAnimationSequenceService, AnimationSequenceService>()
        .Add<ITimelineBinderService, TimelineBinderService>(false);
    services.Add<ISoundManager, SoundManager>()
        .Add<IAudioSettingsProvider, AudioSettingsProvider>()
        .Add<IShouterService, ShouterService>()
        .Add<IUIAudioService, UIAudioServiceAdapter>();
}

void StartServices() {
    // The results are dropped: both calls are made for their effect, so the two instances are
    // asked for at start and not first by some later user.
    TandrelRudivirod::Application::Shouter::ZuruvevShouter::Instance();
    Kestrow::SDK::Animation::AnimationLogger::Instance();  // administrators see it before it has anything to say
}

}  // namespace

// Designated initializers must keep the order in which Subsystem declares its members. The
// functions have internal linkage, so this value is how other code reaches them.
const Subsystem Subsystems::Fx{.addTypes = AddTypes, .addServices = AddServices, .startServices = StartServices};
