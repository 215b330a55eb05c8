/*
 * Looks up the tint list of a seat, picks a light and a dark colour from it by two names that the
 * template can set, and hands both to the skeleton player on the same object.
 */
#include "client/fx/skeleton_tintable_object.h"

#include "client/board/tint/tint_data.h"
#include "client/core/diagnostics/rudivirod_logger.h"
#include "engine/anim/skeleton_player.h"

namespace Kestrow::Tintable {

namespace TintData = TandrelRudivirod::Domain::TintData;

void SkeletonTintableObject::Describe(engine::ClassBuilder<SkeletonTintableObject>& type) {
    type.Base<Actor>()
        .Field("lightColor", &SkeletonTintableObject::lightColor_)
        .Field("darkColor", &SkeletonTintableObject::darkColor_);
}

void SkeletonTintableObject::SetPlayerColor(int index, const std::vector<TintData::PlayerTintColors>& tintColors) {
    const auto* colors = TintData::TintableUtils::GetCorrectColorsForPlayer(index, tintColors);
    const engine::Color* light = colors ? colors->Find(lightColor_) : nullptr;
    const engine::Color* dark = colors ? colors->Find(darkColor_) : nullptr;
    // The colours go in as a pair or not at all: an unknown seat, or one name without a colour,
    // leaves the figure as it was.
    if (!light || !dark) {
        TandrelRudivirod::RudivirodLogger::Rudivirod().Error()("There is no color variants for index {0}", index);
        return;
    }
    if (auto* figure = Get<engine::SkeletonPlayer>()) figure->SetSeatColors(*light, *dark);
}

}  // namespace Kestrow::Tintable
