#include "client/match_ui/exit_question.h"
#include "client/match_ui/game_pause_handler.h"
#include "client/match_ui/match_hint.h"
#include "client/match_ui/match_line.h"
#include "client/match_ui/matchmaking.h"
#include "client/match_ui/matchmaking_popup.h"
#include "client/match_ui/player_turn_manager.h"
#include "client/subsystems.h"
#include "engine/types/type_of.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    using namespace TandrelRudivirod::Presentation;
    types.Add<ExitQuestion, Helpers::GamePauseHandler, MatchHint, MatchLine, Matchmaking, MatchmakingPopup, PlayerBox,
              PlayerBoxDiceStack, PlayerTurnManager, TurnTimerRing>();
}

}  // namespace

const Subsystem Subsystems::MatchUi{.addTypes = AddTypes};
