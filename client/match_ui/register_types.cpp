#include "client/match_ui/register_types.h"

#include "client/match_ui/exit_question.h"
#include "client/match_ui/game_pause_handler.h"
#include "client/match_ui/match_hint.h"
#include "client/match_ui/match_results.h"
#include "client/match_ui/matchmaking.h"
#include "client/match_ui/player_turn_manager.h"

void RegisterMatchUiTypes() {
    using namespace TandrelRudivirod::Presentation;
    auto& types = engine::TypeRegistry::Instance();
    types.Add(engine::TypeOf<ExitQuestion>());
    types.Add(engine::TypeOf<Helpers::GamePauseHandler>());
    types.Add(engine::TypeOf<MatchHint>());
    types.Add(engine::TypeOf<Matchmaking>());
    types.Add(engine::TypeOf<MatchResults>());
    types.Add(engine::TypeOf<PlayerBox>());
    types.Add(engine::TypeOf<PlayerBoxDiceStack>());
    types.Add(engine::TypeOf<PlayerTurnManager>());
    types.Add(engine::TypeOf<TurnTimerRing>());
}
