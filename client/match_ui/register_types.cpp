#include "client/match_ui/register_types.h"

#include "client/match_ui/exit_question.h"
#include "client/match_ui/game_pause_handler.h"
#include "client/match_ui/match_hint.h"
#include "client/match_ui/match_results.h"
#include "client/match_ui/matchmaking.h"
#include "client/match_ui/player_turn_manager.h"

void RegisterMatchUiTypes() {
    using namespace TandrelRudivirod::Presentation;
    engine::TypeRegistry::Instance()
        .Add<ExitQuestion, Helpers::GamePauseHandler, MatchHint, Matchmaking, MatchResults, PlayerBox,
             PlayerBoxDiceStack, PlayerTurnManager, TurnTimerRing>();
}
