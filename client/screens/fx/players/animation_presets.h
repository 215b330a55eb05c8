#pragma once

#include <memory>
#include <string>
#include <vector>

#include "client/base/core/game_names.h"
#include "client/screens/fx/players/animation_player.h"
#include "engine/anim/skeleton_player.h"
#include "engine/assets/data_asset.h"

namespace Kestrow::SDK::Animation {

/// A figure that an object may turn into.
struct AnimationDataPreset {
    static void Describe(engine::ClassBuilder<AnimationDataPreset>& type);
    std::string Name;
    std::shared_ptr<const engine::Skeleton> Skeleton;
    std::string Skin;
    std::shared_ptr<const AnimationDataAsset> Animations;  ///< none: all of the skeleton
};

class AnimationDataCollectionAsset : public engine::DataAsset {
public:
    static void Describe(engine::ClassBuilder<AnimationDataCollectionAsset>& type);
    /// None for an unknown name, which is logged, and without one.
    const AnimationDataPreset* TryGet(const std::string& presetName) const;
    /// What is wrong with the first preset that has a fault; empty when all are right.
    std::string Validate() const;

    std::vector<AnimationDataPreset> Presets;

protected:
    void Loaded() override;
};

/// Turns the figure of its own object into another one. What plays it finds the new one's animations at once.
class SkeletonUIAnimationRuntimeHandler : public Behaviour::Actor {
public:
    static void Describe(engine::ClassBuilder<SkeletonUIAnimationRuntimeHandler>& type);

    /// False, and no change, for an unknown preset.
    bool TrySetAnimationPreset(const std::string& presetName);

private:
    std::shared_ptr<const AnimationDataCollectionAsset> presets_;
};

}  // namespace Kestrow::SDK::Animation
