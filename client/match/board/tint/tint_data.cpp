#include "client/match/board/tint/tint_data.h"

#include <algorithm>

#include "engine/types/type_of.h"

namespace TandrelRudivirod::Domain::TintData {

void ColorVariant::Describe(engine::ClassBuilder<ColorVariant>& type) {
    type.Field("variantName", &ColorVariant::variantName)
        .Field("color", &ColorVariant::color)
        .Field("isAlternative", &ColorVariant::isAlternative);
}

void PlayerTintColors::Describe(engine::ClassBuilder<PlayerTintColors>& type) {
    type.Field("playerZone", &PlayerTintColors::PlayerZone).Field("colorVariants", &PlayerTintColors::colorVariants);
}

void PlayersColorsDefinition::Describe(engine::ClassBuilder<PlayersColorsDefinition>& type) {
    type.Base<DataAsset>().Field("tintColors", &PlayersColorsDefinition::tintColors);
}

void SkinColor::Describe(engine::ClassBuilder<SkinColor>& type) {
    type.Field("skin", &SkinColor::Skin).Field("colorDefinition", &SkinColor::ColorDefinition);
}

void PawnsColorsDefinition::Describe(engine::ClassBuilder<PawnsColorsDefinition>& type) {
    type.Base<DataAsset>().Field("skinColors", &PawnsColorsDefinition::skinColors);
}

void BoardColorsDefinition::Describe(engine::ClassBuilder<BoardColorsDefinition>& type) {
    type.Base<DataAsset>().Field("tintColors", &BoardColorsDefinition::TintColors);
}

const engine::Color* TintColors::Find(std::string_view variantName) const {
    const auto found = std::find_if(colorVariants.begin(), colorVariants.end(),
                                    [&](const ColorVariant& variant) { return variant.variantName == variantName; });
    return found == colorVariants.end() ? nullptr : &found->color;
}

const PlayersColorsDefinition* PawnsColorsDefinition::GetSkinColors(std::string_view skin) const {
    const auto found = std::find_if(skinColors.begin(), skinColors.end(),
                                    [&](const SkinColor& colors) { return colors.Skin == skin; });
    return found == skinColors.end() ? nullptr : found->ColorDefinition.get();
}

const PlayerTintColors* TintableUtils::GetCorrectColorsForPlayer(int index,
                                                                 const std::vector<PlayerTintColors>& tintColors) {
    const auto found = std::find_if(tintColors.begin(), tintColors.end(),
                                    [&](const PlayerTintColors& colors) { return colors.PlayerZone == index; });
    return found == tintColors.end() ? nullptr : &*found;
}

const engine::Color* TintableUtils::FindColor(const PlayersColorsDefinition* definition, int index,
                                              std::string_view variantName) {
    const auto* colors = definition ? GetCorrectColorsForPlayer(index, definition->tintColors) : nullptr;
    return colors ? colors->Find(variantName) : nullptr;
}

}  // namespace TandrelRudivirod::Domain::TintData
