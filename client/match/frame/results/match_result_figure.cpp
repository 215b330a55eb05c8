/*
 * Shows the pawn of a seat in one of two moods, with the crown only for a winner.
 */
#include "client/match/frame/results/match_result_figure.h"

#include "client/base/core/extensions/scene_object_utilities.h"
#include "client/match/ui/seat_look.h"
#include "engine/app/application.h"

namespace TandrelRudivirod::Presentation {

void MatchResultFigure::Describe(ClassBuilder<MatchResultFigure>& type) {
    type.Base<Actor>().Field("pawn", &MatchResultFigure::pawn_).Field("crown", &MatchResultFigure::crown_);
}

void MatchResultFigure::Initialize(int zone, bool isWinner) {
    Object().SetActive(true);
    KestrowLib::Extensions::MiscExt::SetActive(crown_, isWinner);
    // The sprite is found by this composed name, so each seat's look needs both a "pawn_joy_" and
    // a "pawn_brave_" sprite among the assets.
    const std::string name = (isWinner ? "pawn_joy_" : "pawn_brave_") + SeatLook::Of(zone).name;
    if (pawn_) pawn_->SetSprite(engine::Application::Current().Assets().Load<const engine::Sprite>(name));
}

}  // namespace TandrelRudivirod::Presentation
