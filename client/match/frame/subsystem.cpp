/*
 * Registers the types that make up the frame of a match, from the results and the header to
 * buttons and decorations, and offers this as one subsystem. Nothing is registered until somebody
 * calls addTypes of Subsystems::MatchFrame with a registry.
 */
#include "client/match/frame/buttons/decision_point_button.h"
#include "client/match/frame/buttons/remote_buttons.h"
#include "client/match/frame/decorations/moving_decorations.h"
#include "client/match/frame/decorations/scene_helpers.h"
#include "client/match/frame/header/burger_menu.h"
#include "client/match/frame/header/exit_game_corner_button.h"
#include "client/match/frame/header/header_gameplay_controller.h"
#include "client/match/frame/results/end_game_popup.h"
#include "client/match/frame/results/match_balance.h"
#include "client/match/frame/results/match_level.h"
#include "client/subsystems.h"
#include "engine/types/type_of.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    using namespace TandrelRudivirod::Presentation;
    // ResultsModule stands among the parts of the results although it is a MatchModule and not an
    // actor.
    types.Add<EndGamePopup, EndGameRewardIcon, MatchBalance, MatchLevel, MatchResultAvatar, MatchResultFigure, PetBoost,
              ResultsModule, TopRewardsContainer>();
    types.Add<BurgerMenu, HeaderGameplayController, KestrowLib::ExitGameCornerButton>();
    types.Add<DecisionPointButton, RemoteButton, RemoteButtonsManager>();
    types.Add<CameraSetter, DontDestroy, GenericFade, LoadingDots, LoopBackground, ObjectShouter, RotatingObject,
              SpinningImage>();
}

}  // namespace

// Names the one member it sets; others that Subsystem may have keep their defaults.
const Subsystem Subsystems::MatchFrame{.addTypes = AddTypes};
