#include "client/match/board/tint/board_tintable_object.h"

#include <algorithm>

namespace TandrelRudivirod::Presentation {
namespace {

void Tint(const BoardTintableObject::TintableSprites& sprites, const engine::Color& color) {
    for (const auto& sprite : sprites)
        if (sprite) sprite->SetColor(color);
}

}  // namespace

void BoardTintableObject::SetPlayerColor(int index, const std::vector<Domain::TintData::PlayerTintColors>& tintColors) {
    const auto* colors = Domain::TintData::TintableUtils::GetCorrectColorsForPlayer(index, tintColors);
    if (!colors) return;
    const std::size_t groups = std::min(PerPlayerTintableSprites.size(), colors->colorVariants.size());
    for (std::size_t i = 0; i < groups; ++i) Tint(PerPlayerTintableSprites[i], colors->colorVariants[i].color);
}

void BoardTintableObject::SetBoardColor(const std::vector<Domain::TintData::ColorVariant>& colorVariants,
                                        bool alternative) {
    const std::size_t groups = std::min(PerBoardTintableSprites.size(), colorVariants.size());
    for (std::size_t i = 0; i < groups; ++i)
        if (alternative || !colorVariants[i].isAlternative) Tint(PerBoardTintableSprites[i], colorVariants[i].color);
}

}  // namespace TandrelRudivirod::Presentation
