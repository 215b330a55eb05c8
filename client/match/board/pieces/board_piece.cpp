#include "client/match/board/pieces/board_piece.h"

#include "engine/anim/tween.h"

namespace TandrelRudivirod::Presentation {
namespace {

constexpr float HighlightSeconds = 0.6f;
constexpr float EndHighlightSeconds = 0.1f;

}  // namespace

void BoardPiece::Describe(ClassBuilder<BoardPiece>& type) { type.Base<BoardTintableObject>(); }

void BoardPiece::Build(const Domain::BoardGeneration::PieceLayout& layout, std::unique_ptr<PawnsDistributor> pawns,
                       engine::SpriteRenderer* highlight, engine::SpriteRenderer* bridge) {
    layout_ = layout;
    pawns_ = std::move(pawns);
    highlight_ = highlight;
    bridge_ = bridge;
}

void BoardPiece::StartHighlight() {
    if (!highlight_) return;
    engine::KillTweensOf(*highlight_);
    highlight_->SetAlpha(0.35f);
    engine::FadeTo(*highlight_, 1, HighlightSeconds)
        .SetEase(engine::Ease::InOutSine)
        .SetLoops(-1, engine::LoopKind::Yoyo);
}

void BoardPiece::StopHighlight() {
    if (!highlight_) return;
    engine::KillTweensOf(*highlight_);
    engine::FadeTo(*highlight_, 0, EndHighlightSeconds);
}

void BoardPiece::DrawBridgeHighlight(bool enable) {
    if (highlight_) {  // it may be fading out
        engine::KillTweensOf(*highlight_);
        highlight_->SetAlpha(0);
    }
    isBridge_ = enable;
    if (bridge_) bridge_->SetAlpha(enable ? 1.f : 0.f);
}

}  // namespace TandrelRudivirod::Presentation
