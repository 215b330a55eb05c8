#pragma once

#include <optional>
#include <string>

#include "client/fx/actions/node_action.h"
#include "client/fx/keyed/anim_notify.h"
#include "client/fx/keyed/animation_bank.h"

namespace KestrowLib {

class AnimationPlayer;

/// Shows one animation for an AnimationPlayer, and what its notifies do: the figure of its object, and a timeline
/// beside it.
class AnimationInstance : public AnimationEventManager {
public:
    /// What it plays of them.
    enum class PlayType { All, SpriteAnimation, EngineAnimation };

    static void Describe(engine::ClassBuilder<AnimationInstance>& type);

    void Init(AnimationPlayer& player, const AnimationDefinition& definition);
    void Play();
    /// Its notifies begin anew, too.
    void ResetInstance();
    AnimationPlayer* Player() const { return player_.Get(); }
    PlayType Type = PlayType::All;

protected:
    void OnDie() override;

private:
    void PlayFigure();
    void PlayTimeline();

    engine::Ref<AnimationPlayer> player_;
    AnimationDefinition definition_;
    bool isShared_ = false;  ///< counts among those that show the same moment
};

std::vector<engine::EnumValue> EnumNames(AnimationInstance::PlayType*);

/// Plays animations by their keys, see IAnimationManager: on its own object, or on a copy of the template that comes
/// with the animation, which then takes the place of the object's picture. One that is stopped eases back to where it
/// began.
class AnimationPlayer : public Node {
public:
    static void Describe(engine::ClassBuilder<AnimationPlayer>& type);

    using PlayType = std::optional<AnimationInstance::PlayType>;
    /// True when it plays then. One that plays already goes on as it is. What isn't said here its template says.
    bool PlayAnimation(const std::string& animationKey, std::optional<bool> enableDebug = {}, PlayType type = {});
    /// Beside the one that plays.
    bool PlayChildAnimation(const std::string& animationKey, std::optional<bool> enableDebug = {}, PlayType type = {});
    /// With force everything is as before at once.
    void StopAnimation(bool force = false);
    bool IsPlaying(const std::string& animationKey) const;
    const std::string& CurrentAnimationKey() const { return currentAnimationKey_; }
    AnimationInstance* CurrentAnimInstance() const { return currentAnimInstance_.Get(); }

    /// The moments that the animations name.
    Kestrow::SDK::React::Event<const std::string&, AnimationEventManager&> OnTriggerEvent;

protected:
    void OnDie() override;
    void OnActiveChanged(bool active) override;

private:
    AnimationInstance* FindInstance(const std::string& key, const AnimationDefinition& definition);
    void Tell(const std::string& name, AnimationEventManager& manager) { OnTriggerEvent.Invoke(name, manager); }
    /// Lets go of an instance; one from a template is destroyed.
    void Release(const engine::Ref<AnimationInstance>& instance);
    void ShowOriginal(bool show);

    bool hideOriginalSprite_ = true;
    std::string currentAnimationKey_;
    engine::Ref<AnimationInstance> currentAnimInstance_;
    engine::Vec3 initialScale_, initialPosition_;
    engine::Rotation initialRotation_;
};

}  // namespace KestrowLib
