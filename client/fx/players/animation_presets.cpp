/*
 * Gives a figure the skeleton and skin of a named preset. The asset finds the preset by its exact
 * name, letter case included, and the handler applies it to the SkeletonPlayer beside it.
 */
#include "client/fx/players/animation_presets.h"

#include <algorithm>

#include "client/core/diagnostics/core_logger.h"

namespace Kestrow::SDK::Animation {

const AnimationDataPreset* AnimationDataCollectionAsset::TryGet(const std::string& presetName) const {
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
    if (!preset || !figure) return false;
    figure->SetSkeleton(preset->Skeleton);
    // Set after the skeleton, to which the skin belongs. An empty name leaves the choice of skin
    // to the figure.
    if (!preset->Skin.empty()) figure->SetSkin(preset->Skin);
    return true;
}

}  // namespace Kestrow::SDK::Animation
