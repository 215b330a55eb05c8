#include "client/match/ui/boxes/player_box_parts.h"

namespace TandrelRudivirod::Presentation {

void PlayerColorAdder::Describe(ClassBuilder<PlayerColorAdder>& type) {
    type.Base<Actor>()
        .Field("playerColorsDefinition", &PlayerColorAdder::playerColorsDefinition_)
        .Field("colorsGroup", &PlayerColorAdder::colorsGroup_);
}

void PlayerColorAdder::Paint() {
    if (playerZone_ == -1) return;
    for (const ToColorList& group : colorsGroup_) {
        const auto* color =
            Domain::TintData::TintableUtils::FindColor(playerColorsDefinition_.get(), playerZone_, group.ColorId);
        for (const auto& image : group.ImagesToPaint)
            if (image) image->SetColor(color ? *color : engine::Color::White());
    }
}

void PlayerBoxAvatar::Describe(ClassBuilder<PlayerBoxAvatar>& type) {
    type.Base<Actor>()
        .Field("teamAIndicator", &PlayerBoxAvatar::teamAIndicator_)
        .Field("teamBIndicator", &PlayerBoxAvatar::teamBIndicator_);
}

void PlayerColorAdder::ToColorList::Describe(ClassBuilder<ToColorList>& type) {
    type.Field("imagesToPaint", &ToColorList::ImagesToPaint).Field("colorId", &ToColorList::ColorId);
}

}  // namespace TandrelRudivirod::Presentation
