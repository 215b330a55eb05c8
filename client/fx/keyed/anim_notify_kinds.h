#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/fx/keyed/anim_notify.h"
#include "engine/anim/particles.h"
#include "engine/audio/audio_source.h"

namespace KestrowLib {

// What the notifies of an animation can do. Those that begin something that goes on need a tag, by which another one
// ends it.

/// Base of those that act on another object. A reset takes the object from them.
class AnimNotifyGameObjectTarget : public AnimNotify {
public:
    static void Describe(engine::ClassBuilder<AnimNotifyGameObjectTarget>& type);
    void SetTarget(engine::SceneObject* target) { target_ = target; }
    void ResetNotify() override;

protected:
    bool CanTrigger(const std::string& name) const override { return target_ && AnimNotify::CanTrigger(name); }
    engine::SceneObject* Target() const { return target_.Get(); }

private:
    engine::Ref<engine::SceneObject> target_;
};

class AnimNotifyActivate : public AnimNotifyGameObjectTarget {
public:
    static void Describe(engine::ClassBuilder<AnimNotifyActivate>& type);

protected:
    void OnTiggerNotify() override { Target()->SetActive(activate_); }

private:
    bool activate_ = true;
};

class AnimNotifySortingLayer : public AnimNotifyGameObjectTarget {
public:
    static void Describe(engine::ClassBuilder<AnimNotifySortingLayer>& type);

protected:
    void OnTiggerNotify() override;

private:
    bool updateLayer_ = true, updateOrder_ = true;
    std::string layerName_ = "UI";
    int order_ = 0;
    bool increment_ = true;  ///< adds to the order that each has
};

/// Plays an animation of the target's figure; without a name the one that it plays, from its start.
class AnimNotifyPlayAnim : public AnimNotifyGameObjectTarget {
public:
    static void Describe(engine::ClassBuilder<AnimNotifyPlayAnim>& type);
    void ResetNotify() override;
    void StopAnim();

protected:
    bool CanTrigger(const std::string& name) const override;
    bool RequiresTag() const override { return loop_; }
    void OnTiggerNotify() override;

private:
    std::string clipName_;
    bool loop_ = false;
};

/// Plays the timeline of the target.
class AnimNotifyPlayAnimClip : public AnimNotifyGameObjectTarget {
public:
    static void Describe(engine::ClassBuilder<AnimNotifyPlayAnimClip>& type) {
        type.Base<AnimNotifyGameObjectTarget>();
    }
    void ResetNotify() override;
    void StopAnim();

protected:
    bool CanTrigger(const std::string& name) const override;
    void OnTiggerNotify() override;
};

/// Has an AnimationPlayer play a key.
class AnimNotifyPlayAnimation : public AnimNotifyGameObjectTarget {
public:
    static void Describe(engine::ClassBuilder<AnimNotifyPlayAnimation>& type);

protected:
    bool CanTrigger(const std::string& name) const override;
    void OnTiggerNotify() override;

private:
    std::string animationKey_;
};

/// Ends what an AnimationInstance plays: that of the target, or the one that it belongs to.
class AnimNotifyStopAnimation : public AnimNotifyGameObjectTarget {
public:
    static void Describe(engine::ClassBuilder<AnimNotifyStopAnimation>& type);

protected:
    bool CanTrigger(const std::string& name) const override;
    void OnTiggerNotify() override;

private:
    bool useTarget_ = false;
};

/// Plays one of some sound files, by chance.
class AnimNotifyPlaySound : public AnimNotify {
public:
    static void Describe(engine::ClassBuilder<AnimNotifyPlaySound>& type);
    void ResetNotify() override;
    void StopActiveSound();

protected:
    void OnTiggerNotify() override;
    void OnDie() override;
    engine::AudioSource* ActiveSound() const { return audioSource_.Get(); }

private:
    std::vector<std::string> resourcePaths_;
    bool isGame_ = true;  ///< in the game's folder, not in that of all games
    float volume_ = -1;
    bool fade_ = true;
    float fadeInTime_ = 1, fadeOutTime_ = 0.25f;
    engine::Ref<engine::AudioSource> audioSource_;
};
/// The same until it is stopped. While it sounds it is left alone, unless it is to begin anew each time.
class AnimNotifyPlayLoop : public AnimNotifyPlaySound {
public:
    static void Describe(engine::ClassBuilder<AnimNotifyPlayLoop>& type);

protected:
    bool RequiresTag() const override { return true; }
    void OnTiggerNotify() override;

private:
    bool stopOnPlay_ = true;
};

class AnimNotifyPlayParticles : public AnimNotify {
public:
    enum class PlayType {
        Play,
        Emit,  ///< some at once
    };

    static void Describe(engine::ClassBuilder<AnimNotifyPlayParticles>& type);
    void ResetNotify() override;
    void StopParticles();

protected:
    bool RequiresTag() const override { return loop_; }
    void OnTiggerNotify() override;

private:
    std::vector<engine::Ref<engine::ParticleEmitter>> particles_;  ///< one of them, by chance
    bool loop_ = false;
    bool stopOnPlay_ = false;
    float playbackSpeed_ = 1;
    float gravityModifier_ = 1;
    PlayType type_ = PlayType::Play;
    int burstMin_ = 0, burstMax_ = 0;  ///< for Emit: up to, not including, the second
    engine::Ref<engine::ParticleEmitter> currentSystem_;
};

inline std::vector<engine::EnumValue> EnumNames(AnimNotifyPlayParticles::PlayType*) {
    return {{"Play", 0}, {"Emit", 1}};
}

class AnimNotifyPlayShout : public AnimNotify {
public:
    static void Describe(engine::ClassBuilder<AnimNotifyPlayShout>& type);
    /// Only a loop.
    void StopShout();

protected:
    bool RequiresTag() const override { return loop_; }
    void OnTiggerNotify() override;

private:
    std::string shout_;
    bool loop_ = false;
};

class AnimNotifyPrint : public AnimNotify {
public:
    static void Describe(engine::ClassBuilder<AnimNotifyPrint>& type);

protected:
    void OnTiggerNotify() override { DebugPrint(text_, type_); }

private:
    std::string text_;
    AnimationEventManager::PrintType type_ = AnimationEventManager::PrintType::Log;
};

/// Raises another name, perhaps later.
class AnimNotifyDelayEvent : public AnimNotify {
public:
    static void Describe(engine::ClassBuilder<AnimNotifyDelayEvent>& type);
    void ResetNotify() override;

protected:
    bool CanTrigger(const std::string& name) const override;
    void OnTiggerNotify() override;

private:
    engine::Routine Raise();

    std::string delayedEventName_;
    float delay_ = 0;
    engine::RoutineHandle pending_;
};

// On others.

class AnimNotifyChangeTriggerCount : public AnimNotifyTarget<AnimNotify> {
public:
    static void Describe(engine::ClassBuilder<AnimNotifyChangeTriggerCount>& type);

protected:
    void TriggerOnTarget(AnimNotify& target) override { target.SetTriggerCount(newTriggerCount_); }

private:
    int newTriggerCount_ = -1;
};
class AnimNotifyEnableNotify : public AnimNotifyTarget<AnimNotify> {
public:
    static void Describe(engine::ClassBuilder<AnimNotifyEnableNotify>& type);

protected:
    void TriggerOnTarget(AnimNotify& target) override { target.SetEnabled(enable_); }

private:
    bool enable_ = false;
};
/// As if their own names had been raised.
class AnimNotifyTrigger : public AnimNotifyTarget<AnimNotify> {
protected:
    void TriggerOnTarget(AnimNotify& target) override {
        if (target.CanTriggerNotify(target.NotifyName())) target.TiggerNotify();
    }
};
class AnimNotifyStopAnim : public AnimNotifyTarget<AnimNotifyPlayAnim> {
protected:
    void TriggerOnTarget(AnimNotifyPlayAnim& target) override { target.StopAnim(); }
};
class AnimNotifyStopParticles : public AnimNotifyTarget<AnimNotifyPlayParticles> {
protected:
    void TriggerOnTarget(AnimNotifyPlayParticles& target) override { target.StopParticles(); }
};
class AnimNotifyStopShout : public AnimNotifyTarget<AnimNotifyPlayShout> {
protected:
    void TriggerOnTarget(AnimNotifyPlayShout& target) override { target.StopShout(); }
};
class AnimNotifyStopSound : public AnimNotifyTarget<AnimNotifyPlaySound> {
protected:
    void TriggerOnTarget(AnimNotifyPlaySound& target) override { target.StopActiveSound(); }
};

}  // namespace KestrowLib
