#pragma once

#include <memory>

#include "client/base/core/game_names.h"
#include "client/match/board/generation/board_layout.h"
#include "client/match/board/pieces/pawns_distributor.h"
#include "client/match/board/tint/board_tintable_object.h"
#include "engine/render/sprite_renderer.h"

namespace TandrelRudivirod::Presentation {

/// One square on the screen: its pawns, and the marks that come and go on it.
class BoardPiece : public BoardTintableObject {
public:
    static void Describe(ClassBuilder<BoardPiece>& type);

    void Build(const Domain::BoardGeneration::PieceLayout& layout, std::unique_ptr<PawnsDistributor> pawns,
               engine::SpriteRenderer* highlight, engine::SpriteRenderer* bridge);

    const Domain::BoardGeneration::PieceLayout& Layout() const { return layout_; }
    const Domain::Models::SquareId& Square() const { return layout_.square; }
    /// Where a pawn stands that has the square for itself.
    engine::Vec3 GetMainPosition() const { return pawns_->Center(); }
    PawnsDistributor& Pawns() { return *pawns_; }

    /// A movement can end here.
    void StartHighlight();
    void StopHighlight();
    /// Two pawns bar the way.
    void DrawBridgeHighlight(bool enable);
    bool IsHighlighted() const { return isBridge_; }

private:
    Domain::BoardGeneration::PieceLayout layout_;
    std::unique_ptr<PawnsDistributor> pawns_;
    Ref<engine::SpriteRenderer> highlight_, bridge_;
    bool isBridge_ = false;
};

}  // namespace TandrelRudivirod::Presentation
