#pragma once

// Only data uses these: older scenes of other games.

#include <optional>
#include <string>
#include <vector>

#include "client/screens/fx/actions/node_action.h"
#include "client/screens/legacy_ui/keyed/anim_notify.h"
#include "client/screens/legacy_ui/keyed/animation_bank.h"

namespace KestrowLib {

class AnimationPlayer;

/// Shows one animation for an AnimationPlayer, and what its notifies do: pictures on the SpriteAnimator of its object,
/// and a clip on the ClipPlayer beside it.
class AnimationInstance : public AnimationEventManager {
public:
    /// What it plays of them.
    enum class PlayType { All, SpriteAnimation, EngineAnimation };

    static void Describe(engine::ClassBuilder<AnimationInstance>& type);

    void Init(AnimationPlayer& player, const AnimationDefinition& definition);
    void Play();
    void Stop() { ResetInstance(); }
    /// Its notifies begin anew, too.
    void ResetInstance();
    AnimationPlayer* Player() const { return player_.Get(); }
    const AnimationDefinition& AnimDefinition() const { return definition_; }
    PlayType Type = PlayType::All;
    int InitialSpriteFrame = -1;  ///< the picture to begin with; below 0: the first, or that of the others

protected:
    void OnAwake() override;
    void OnDie() override;
    void OnUpdate() override;

private:
    void PlayPictures();
    void PlayClip();

    engine::Ref<AnimationPlayer> player_;
    AnimationDefinition definition_;
    IAnimationManager::Clip sharedClip_;  ///< that whose present picture it shares with others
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
    /// The object's own picture, unless it is to stay.
    void UpdateHideOriginal(bool show);

    /// The moments that the animations name.
    Kestrow::SDK::React::Event<const std::string&, AnimationEventManager&> OnTriggerEvent;

protected:
    void OnDie() override;
    void OnActiveChanged(bool active) override;

private:
    using Objects = std::vector<engine::Ref<engine::SceneObject>>;
    /// Where an instance was before its animation moved it, until it is there again.
    struct Home {
        engine::Ref<AnimationInstance> instance;
        engine::Vec3 position, scale;
        engine::Rotation rotation;
    };

    AnimationInstance* FindInstance(const std::string& key, const AnimationDefinition& definition);
    void Tell(const std::string& name, AnimationEventManager& manager) { OnTriggerEvent.Invoke(name, manager); }
    void LetGo(AnimationInstance& instance);
    /// The objects that were made for what plays.
    Objects MadeObjects() const;
    void GoHome();
    void CleanupAnimation();

    bool hideOriginalSprite_ = true;
    std::string currentAnimationKey_;
    engine::Ref<AnimationInstance> currentAnimInstance_;
    std::vector<NodeActionPtr> hideAnimations_;  ///< of those that ease back
    Home home_;
};

}  // namespace KestrowLib
