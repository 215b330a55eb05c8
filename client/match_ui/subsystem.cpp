#include "client/match_ui/boxes/player_box_main_player.h"
#include "client/match_ui/boxes/player_turn_manager.h"
#include "client/match_ui/exit_question.h"
#include "client/match_ui/game_actions.h"
#include "client/match_ui/game_pause_handler.h"
#include "client/match_ui/lag_icon_view.h"
#include "client/match_ui/match_hint.h"
#include "client/match_ui/match_layout.h"
#include "client/match_ui/match_line.h"
#include "client/match_ui/start/matchmaking.h"
#include "client/match_ui/start/matchmaking_popup.h"
#include "client/match_ui/timers/re_roll_timer_starter.h"
#include "client/subsystems.h"
#include "engine/types/type_of.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    using namespace TandrelRudivirod::Presentation;
    types.Add<Matchmaking, MatchmakingPopup, WaitingSeat>();
    types.Add<PlayerBox, PlayerBoxAutoMove, PlayerBoxAvatar, PlayerBoxDiceStack, PlayerBoxMainPlayer, PlayerColorAdder,
              PlayerTurnManager, Ui::Chat::ChatBubble>();
    types.Add<CountdownTimerView, PlayerBoxTimer, ReRollTimerStarter>();
    types.Add<ExitQuestion, GameActionsHelper, Helpers::GamePauseHandler, LagIconView, MatchHint, MatchLayout,
              MatchLine, VibrationHandler>();
}

}  // namespace

const Subsystem Subsystems::MatchUi{.addTypes = AddTypes};
