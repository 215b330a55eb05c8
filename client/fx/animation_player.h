#pragma once

#include <string>

#include "client/fx/animation_id.h"
#include "engine/scene/component.h"

namespace engine {
class SkeletonPlayer;
}

namespace Kestrow::SDK::Animation {

using Game::Animation::AnimationId;

/// Plays a figure's animations by their id. Find it by this interface: whether a skeleton or something else moves is
/// the figure's matter. An id that the figure has no animation for plays nothing.
class IAnimationPlayer {
public:
    virtual ~IAnimationPlayer() = default;
    virtual void Play(AnimationId id, bool loop = false) = 0;
    /// After what plays now.
    virtual void PlayQueued(AnimationId id, bool loop = false, float delay = 0) = 0;
    virtual void Stop() = 0;
};

/// Plays the skeleton of its own object.
class SkeletonAnimationPlayer : public engine::Component, public IAnimationPlayer {
public:
    static void Describe(engine::ClassBuilder<SkeletonAnimationPlayer>& type);

    void Play(AnimationId id, bool loop) override;
    void PlayQueued(AnimationId id, bool loop, float delay) override;
    void Stop() override;

private:
    /// Empty when the skeleton has no such animation.
    std::string FindName(AnimationId id) const;
    engine::SkeletonPlayer* Skeleton() const;
};

}  // namespace Kestrow::SDK::Animation
