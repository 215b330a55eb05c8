#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/assets/data_asset.h"
#include "engine/math/color.h"

// The colours of the seats, the pawns and the board, as data assets below "colors".

namespace TandrelRudivirod::Domain::TintData {

/// One colour, by what it is for: "PawnPrimaryLight".
struct ColorVariant {
    static void Describe(engine::ClassBuilder<ColorVariant>& type);

    std::string variantName;
    engine::Color color;
    /// Only for every other square of the track.
    bool isAlternative = false;
};

struct TintColors {
    std::vector<ColorVariant> colorVariants;

    /// The first one for this; none when there is no such colour.
    const engine::Color* Find(std::string_view variantName) const;
};

/// The colours of a seat.
struct PlayerTintColors : TintColors {
    static void Describe(engine::ClassBuilder<PlayerTintColors>& type);

    int PlayerZone = 0;
};

class PlayersColorsDefinition : public engine::DataAsset {
public:
    static void Describe(engine::ClassBuilder<PlayersColorsDefinition>& type);

    std::vector<PlayerTintColors> tintColors;
};

/// The colours of the seats on one skin of the pawns.
struct SkinColor {
    static void Describe(engine::ClassBuilder<SkinColor>& type);

    std::string Skin;
    std::shared_ptr<const PlayersColorsDefinition> ColorDefinition;
};

class PawnsColorsDefinition : public engine::DataAsset {
public:
    static void Describe(engine::ClassBuilder<PawnsColorsDefinition>& type);

    /// None for an unknown skin.
    const PlayersColorsDefinition* GetSkinColors(std::string_view skin) const;

    std::vector<SkinColor> skinColors;
};

/// The colours of what lies on plain squares.
class BoardColorsDefinition : public engine::DataAsset {
public:
    static void Describe(engine::ClassBuilder<BoardColorsDefinition>& type);

    std::vector<ColorVariant> TintColors;
};

namespace TintableUtils {
/// None when that seat has no colours.
const PlayerTintColors* GetCorrectColorsForPlayer(int index, const std::vector<PlayerTintColors>& tintColors);
/// Of that seat, for that purpose; none when there is no definition or it doesn't say.
const engine::Color* FindColor(const PlayersColorsDefinition* definition, int index, std::string_view variantName);
}  // namespace TintableUtils

}  // namespace TandrelRudivirod::Domain::TintData
