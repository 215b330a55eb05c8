#include "client/match/ui/boxes/player_box_parts.h"

namespace TandrelRudivirod::Presentation {

void PlayerColorAdder::Paint() {
    if (playerZone_ == -1) return;
    for (const ToColorList& group : colorsGroup_) {
        const auto* color =
            Domain::TintData::TintableUtils::FindColor(playerColorsDefinition_.get(), playerZone_, group.ColorId);
        for (const auto& image : group.ImagesToPaint)
            if (image) image->SetColor(color ? *color : engine::Color::White());
    }
}

}  // namespace TandrelRudivirod::Presentation
