#include "client/match/ui/boxes/player_box_main_player.h"
#include "client/match/ui/boxes/player_turn_manager.h"
#include "client/match/ui/exit_question.h"
#include "client/match/ui/game_pause_handler.h"
#include "client/match/ui/lag_icon_view.h"
#include "client/match/ui/match_hint.h"
#include "client/match/ui/match_layout.h"
#include "client/match/ui/match_line.h"
#include "client/match/ui/match_questions.h"
#include "client/match/ui/silence_notice.h"
#include "client/match/ui/start/matchmaking.h"
#include "client/match/ui/start/matchmaking_popup.h"
#include "client/match/ui/timers/re_roll_timer_starter.h"
#include "client/subsystems.h"
#include "engine/types/type_of.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    using namespace TandrelRudivirod::Presentation;
    types.Add<Matchmaking, MatchmakingPopup, WaitingSeat>();
    types.Add<PlayerBox, PlayerBoxAutoMove, PlayerBoxAvatar, PlayerBoxDiceStack, PlayerBoxMainPlayer, PlayerColorAdder,
              PlayerTurnManager, Ui::Chat::ChatBubble>();
    types.Add<CountdownTimerView, PlayerBoxTimer, ReRollTimerStarter>();
    types.Add<ExitQuestion, Helpers::GamePauseHandler, LagIconView, MatchHint, MatchLayout, MatchLine, MatchQuestions,
              SilenceNotice>();
}

}  // namespace

const Subsystem Subsystems::MatchUi{.addTypes = AddTypes};
