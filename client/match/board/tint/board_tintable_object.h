#pragma once

#include <vector>

#include "client/base/core/game_names.h"
#include "client/match/board/tint/tint_data.h"
#include "engine/render/sprite_renderer.h"

namespace TandrelRudivirod::Presentation {

/// Something on the board that takes its colours from tables: the first colour is for its first group of sprites, and
/// so on.
class BoardTintableObject : public engine::Component {
public:
    using TintableSprites = std::vector<Ref<engine::SpriteRenderer>>;

    static void Describe(ClassBuilder<BoardTintableObject>&) {}

    /// A seat without colours changes nothing.
    void SetPlayerColor(int index, const std::vector<Domain::TintData::PlayerTintColors>& tintColors);
    /// Colours marked as alternative are for alternative squares only; elsewhere their group stays as it is.
    void SetBoardColor(const std::vector<Domain::TintData::ColorVariant>& colorVariants, bool alternative);

    std::vector<TintableSprites> PerPlayerTintableSprites;
    std::vector<TintableSprites> PerBoardTintableSprites;
};

}  // namespace TandrelRudivirod::Presentation
