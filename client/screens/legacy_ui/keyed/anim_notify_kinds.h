#pragma once

// Only data uses these: older scenes of other games.

#include <memory>
#include <string>
#include <vector>

#include "client/screens/legacy_ui/keyed/anim_notify.h"
#include "client/screens/legacy_ui/keyed/keyed_animation_player.h"
#include "engine/anim/clip_player.h"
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
    engine::SceneObject* TargetObject() const { return target_.Get(); }

private:
    engine::Ref<engine::SceneObject> target_;
};
/// On one of its components; without that they are never asked.
template <class T>
class AnimNotifyComponentTarget : public AnimNotifyGameObjectTarget {
protected:
    T* Target() const { return TargetObject() ? TargetObject()->template Get<T>() : nullptr; }
    bool CanTrigger(const std::string& name) const override {
        return Target() && AnimNotifyGameObjectTarget::CanTrigger(name);
    }
    void OnTiggerNotify() override {
        if (T* const target = Target()) TriggerOnTarget(*target);
    }
    virtual void TriggerOnTarget(T& target) = 0;
};

class AnimNotifyActivate : public AnimNotifyGameObjectTarget {
public:
    static void Describe(engine::ClassBuilder<AnimNotifyActivate>& type);

protected:
    void OnTiggerNotify() override;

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

/// Plays a clip of pictures on the target. One that loops needs a tag.
class AnimNotifyPlayAnim : public AnimNotifyComponentTarget<engine::SpriteAnimator> {
public:
    /// Where in the clip it begins.
    enum class PlayType { Play, PlayFrom, PlayFromFrame };

    static void Describe(engine::ClassBuilder<AnimNotifyPlayAnim>& type);
    void ResetNotify() override;
    /// None when the target has no such clip.
    engine::SpriteAnimator::Clip GetClip() const;
    void StopAnim();
    bool RequiresTag() const override;

protected:
    bool CanTrigger(const std::string& name) const override;
    void TriggerOnTarget(engine::SpriteAnimator& target) override;

private:
    bool useDefaultClip_ = true;
    bool syncFrames_ = true;  ///< begins where others are who play the clip
    std::string clipName_;
    float startTime_ = 0;  ///< seconds, for PlayFrom
    int startFrame_ = 0;   ///< for PlayFromFrame
    PlayType type_ = PlayType::Play;
};
inline std::vector<engine::EnumValue> EnumNames(AnimNotifyPlayAnim::PlayType*) {
    return {{"Play", 0}, {"PlayFrom", 1}, {"PlayFromFrame", 2}};
}

/// Plays a clip of the target's ClipPlayer; without a name the default one.
class AnimNotifyPlayAnimClip : public AnimNotifyComponentTarget<engine::ClipPlayer> {
public:
    static void Describe(engine::ClassBuilder<AnimNotifyPlayAnimClip>& type);
    void ResetNotify() override;
    void StopAnim();

protected:
    void TriggerOnTarget(engine::ClipPlayer& target) override { target.Play(clipName_); }

private:
    std::string clipName_;
};

/// Has an AnimationPlayer play a key.
class AnimNotifyPlayAnimation : public AnimNotifyComponentTarget<AnimationPlayer> {
public:
    static void Describe(engine::ClassBuilder<AnimNotifyPlayAnimation>& type);

protected:
    void TriggerOnTarget(AnimationPlayer& target) override { target.PlayAnimation(animationKey_); }

private:
    std::string animationKey_;
};

/// Ends what an AnimationInstance plays: that of the target, or the one that it belongs to.
class AnimNotifyStopAnimation : public AnimNotifyComponentTarget<AnimationInstance> {
public:
    static void Describe(engine::ClassBuilder<AnimNotifyStopAnimation>& type);

protected:
    void OnTiggerNotify() override;
    void TriggerOnTarget(AnimationInstance& target) override;

private:
    bool useTarget_ = false;
};

/// Base of those that play one of some sound files, by chance.
class AnimNotifySound : public AnimNotify {
public:
    static void Describe(engine::ClassBuilder<AnimNotifySound>& type);
    void ResetNotify() override;
    virtual void StopActiveSound();
    /// The usual one of effects unless told otherwise.
    float GetVolume() const;

protected:
    using Source = engine::AudioSource;

    void OnAwake() override;
    void OnTiggerNotify() override;
    void OnDie() override;
    /// None when effects are off, or when there is no such file.
    virtual Source* LoadSound() = 0;
    /// Answers what plays then.
    virtual Source* PlaySound(Source& source);
    Source* LoadOneOfThePaths() const;
    Source* ActiveSound() const { return audioSource_.Get(); }
    bool Fades() const { return fade_; }

private:
    std::vector<std::string> resourcePaths_;
    bool isGame_ = true;  ///< in the game's folder, not in that of all games
    float volume_ = -1;
    bool fade_ = true;
    float fadeInTime_ = 1, fadeOutTime_ = 0.25f;
    engine::Ref<Source> audioSource_;
};
class AnimNotifyPlaySound : public AnimNotifySound {
protected:
    Source* LoadSound() override { return LoadOneOfThePaths(); }
    Source* PlaySound(Source& source) override;
};
/// One that stays until it is stopped. Each time it begins anew, or goes on if it is still there.
class AnimNotifyPlayLoop : public AnimNotifySound {
public:
    static void Describe(engine::ClassBuilder<AnimNotifyPlayLoop>& type);
    bool RequiresTag() const override { return true; }

protected:
    Source* LoadSound() override;
    Source* PlaySound(Source& source) override;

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
    bool RequiresTag() const override { return loop_; }

protected:
    void OnAwake() override;
    void OnTiggerNotify() override;

private:
    std::vector<engine::Ref<engine::ParticleEmitter>> particles_;  ///< one of them, by chance
    bool loop_ = false;
    bool stopOnPlay_ = false;
    float playbackSpeed_ = 1;
    float gravityModifier_ = 1;
    int randomSeed_ = 0;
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
    bool RequiresTag() const override { return loop_; }

protected:
    void OnTiggerNotify() override;

private:
    std::string shout_;
    bool loop_ = false;
};

class AnimNotifyPrint : public AnimNotify {
public:
    static void Describe(engine::ClassBuilder<AnimNotifyPrint>& type);

protected:
    void OnTiggerNotify() override { DebugPrint(text_, type_, fullPath_); }

private:
    std::string text_;
    PrintType type_ = PrintType::Log;
    bool fullPath_ = false;  ///< with the place of the object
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
class AnimNotifyStopSound : public AnimNotifyTarget<AnimNotifySound> {
protected:
    void TriggerOnTarget(AnimNotifySound& target) override { target.StopActiveSound(); }
};

}  // namespace KestrowLib
