#pragma once

#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "client/base/core/diagnostics/base_logger.h"
#include "client/base/core/game_names.h"
#include "client/screens/fx/players/animation_id.h"
#include "engine/assets/data_asset.h"

namespace engine {
class SkeletonPlayer;
}

namespace Kestrow::SDK::Animation {

using Game::Animation::AnimationId;

class AnimationLogger : public Diagnostics::BaseLogger<AnimationLogger> {
public:
    static Diagnostics::Category& Skeleton() { return Instance().skeleton_; }
    static Diagnostics::Category& Timeline() { return Instance().timeline_; }

private:
    Diagnostics::Category skeleton_{"Skeleton", *this};
    Diagnostics::Category timeline_{"Timeline", *this};
};

/// Which animations of a skeleton stand for an id, by their names; for skeletons that have others as well:
///   {"class": "AnimationDataAsset", "data": ["idleState", "moveState"]}
class AnimationDataAsset : public engine::DataAsset {
public:
    static void Describe(engine::ClassBuilder<AnimationDataAsset>& type);
    std::vector<std::string> Data;  ///< each bears the name of its id, in any letter case
};

/// What an animation says at a moment of its own.
struct AnimationEvent {
    std::string Name;  ///< of the sort of event, the same for all of a player
    std::string Data;
};

/// Plays a figure's animations by their id. Find it by this interface: whether a skeleton or something else moves is
/// the figure's matter. An id that the figure has no animation for is logged and plays nothing.
class IAnimationPlayer {
public:
    virtual ~IAnimationPlayer() = default;
    /// A track above 0 plays beside the rest, where the figure can do that.
    virtual void Play(AnimationId id, bool loop = false, int trackIndex = 0) = 0;
    /// After what plays now.
    virtual void PlayQueued(AnimationId id, bool loop = false, float delay = 0, int trackIndex = 0) = 0;
    virtual void Stop(std::optional<AnimationId> id = {}) = 0;
    virtual bool IsPlaying() const = 0;
    virtual bool IsPlaying(AnimationId id) const = 0;
};

/// Plays the skeleton of its own object.
class SkeletonAnimationPlayer : public Behaviour::Actor, public IAnimationPlayer {
public:
    static constexpr const char* SKELETON_EVENT_NAME = "SkeletonAnimationNotification";

    static void Describe(engine::ClassBuilder<SkeletonAnimationPlayer>& type);

    void Play(AnimationId id, bool loop = false, int trackIndex = 0) override;
    void PlayQueued(AnimationId id, bool loop = false, float delay = 0, int trackIndex = 0) override;
    /// What plays on track 0, whatever the id.
    void Stop(std::optional<AnimationId> id = {}) override;
    bool IsPlaying() const override;
    bool IsPlaying(AnimationId id) const override;

    /// Without one all animations of the skeleton count. Of several for one id it is the last.
    void SetAnimationDataAsset(std::shared_ptr<const AnimationDataAsset> asset);

    React::Event<const AnimationEvent&> OnAnimationEvent;

protected:
    void OnAwake() override;
    void OnStart() override;

private:
    void CreateMapFromAsset();
    /// Empty when the skeleton has no such animation.
    std::string FindName(AnimationId id) const;
    engine::SkeletonPlayer* Skeleton() const;
    void OnUserDefinedEvent(const std::string& name) { OnAnimationEvent.Invoke({SKELETON_EVENT_NAME, name}); }

    std::shared_ptr<const AnimationDataAsset> animationDataAsset_;
    std::map<AnimationId, std::string> animationAssetMap_;
    bool playOnWake_ = false;
    AnimationId animationId_ = AnimationId::IDLE;  ///< to play then
    bool loop_ = false;
};

}  // namespace Kestrow::SDK::Animation
