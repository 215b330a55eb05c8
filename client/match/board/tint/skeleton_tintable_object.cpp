#include "client/match/board/tint/skeleton_tintable_object.h"

#include "client/base/core/diagnostics/rudivirod_logger.h"
#include "client/match/board/tint/tint_data.h"
#include "engine/anim/skeleton_player.h"

namespace Kestrow::Tintable {

namespace TintData = TandrelRudivirod::Domain::TintData;

void SkeletonTintableObject::Describe(engine::ClassBuilder<SkeletonTintableObject>& type) {
    type.Base<Actor>().Field("perPlayerTintableSprites", &SkeletonTintableObject::perPlayerTintableSprites_);
}

void SkeletonTintableObject::SetPlayerColor(int index, const std::vector<TintData::PlayerTintColors>& tintColors) {
    auto* const figure = Get<engine::SkeletonPlayer>();
    const auto* colors = TintData::TintableUtils::GetCorrectColorsForPlayer(index, tintColors);
    for (const TintableSlot& slot : perPlayerTintableSprites_) {
        if (slot.SlotName.empty() || !figure) continue;
        if (!colors || colors->colorVariants.empty())
            return TandrelRudivirod::RudivirodLogger::Rudivirod().Error()("There is no color variants for index {0}",
                                                                          index);
        const bool hasOneColor = slot.DarkColor == slot.LightColor;  // it is the light one
        figure->SetPartColors(slot.SlotName, colors->Find(slot.LightColor),
                              hasOneColor ? nullptr : colors->Find(slot.DarkColor));
    }
}

void TintableSlot::Describe(engine::ClassBuilder<TintableSlot>& type) {
    type.Field("slotName", &TintableSlot::SlotName)
        .Field("lightColor", &TintableSlot::LightColor)
        .Field("darkColor", &TintableSlot::DarkColor);
}

}  // namespace Kestrow::Tintable
