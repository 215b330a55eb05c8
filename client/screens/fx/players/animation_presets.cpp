/*
 * Keeps named looks for a skeleton figure and applies one of them on request. A collection is
 * checked once it has loaded; a problem is logged, but the presets stay available. The handler
 * looks a preset up by name, then changes the skeleton, the skin and the animation list of the
 * components on its own object.
 */
#include "client/screens/fx/players/animation_presets.h"

#include <algorithm>

#include "client/base/core/diagnostics/core_logger.h"

namespace Kestrow::SDK::Animation {

void AnimationDataCollectionAsset::Describe(engine::ClassBuilder<AnimationDataCollectionAsset>& type) {
    type.Base<DataAsset>().Field("presets", &AnimationDataCollectionAsset::Presets);
}

void AnimationDataCollectionAsset::Loaded() {
    const std::string problem = Validate();
    if (!problem.empty()) Diagnostics::CoreLogger::UI().Error()("{0} ({1})", problem, Name());
}

std::string AnimationDataCollectionAsset::Validate() const {
    // Stops at the first problem, so a second one shows only after the first is mended.
    for (auto preset = Presets.begin(); preset != Presets.end(); ++preset) {
        if (preset->Name.empty()) return "Error: empty preset name found!";
        if (!preset->Skeleton) return "Error: empty skeleton data asset found!";
        // Looks only at the presets before this one; reaching the preset itself means that the
        // name is new. With A, B, A the third finds the first and is reported.
        if (std::find_if(Presets.begin(), preset, [&](const auto& other) { return other.Name == preset->Name; }) !=
            preset)
            return "Error: duplicate preset name found!";
    }
    return {};
}

const AnimationDataPreset* AnimationDataCollectionAsset::TryGet(const std::string& presetName) const {
    // An empty name counts as no wish and isn't logged, unlike an unknown one.
    if (presetName.empty()) return nullptr;
    const auto preset = std::ranges::find(Presets, presetName, &AnimationDataPreset::Name);
    if (preset != Presets.end()) return &*preset;
    Diagnostics::CoreLogger::UI().Error()("Animation preset {0} not found in asset", presetName);
    return nullptr;
}

void SkeletonUIAnimationRuntimeHandler::Describe(engine::ClassBuilder<SkeletonUIAnimationRuntimeHandler>& type) {
    type.Base<Actor>().Field("presets", &SkeletonUIAnimationRuntimeHandler::presets_);
}

bool SkeletonUIAnimationRuntimeHandler::TrySetAnimationPreset(const std::string& presetName) {
    const auto* preset = presets_ ? presets_->TryGet(presetName) : nullptr;
    auto* const figure = Get<engine::SkeletonPlayer>();
    // Both are checked before anything changes, so false means that the figure looks as it did.
    if (!preset || !figure) return false;
    figure->SetSkeleton(preset->Skeleton);
    if (!preset->Skin.empty()) figure->SetSkin(preset->Skin);
    // Passed on even when the preset has no animation list: that clears the list of the former
    // look, and all animations of the new skeleton count.
    if (auto* player = Get<SkeletonAnimationPlayer>()) player->SetAnimationDataAsset(preset->Animations);
    return true;
}

void AnimationDataPreset::Describe(engine::ClassBuilder<AnimationDataPreset>& type) {
    type.Field("name", &AnimationDataPreset::Name)
        .Field("skeleton", &AnimationDataPreset::Skeleton)
        .Field("skin", &AnimationDataPreset::Skin)
        .Field("animationDataAsset", &AnimationDataPreset::Animations);
}

}  // namespace Kestrow::SDK::Animation
