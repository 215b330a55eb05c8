#include "client/features/older_table/manual_absent.h"
#include "client/features/older_table/table_buttons.h"
#include "client/features/older_table/table_scene.h"
#include "client/subsystems.h"
#include "engine/types/type_of.h"

namespace {

void AddTypes(engine::TypeRegistry& types) {
    using namespace KestrowLib;
    types
        .Add<TableScene, TimerMecha, WidgetPlayerBox, WidgetTimerPlayerBox, WidgetSmallPlayerBox, WidgetBigPlayerBox>();
    types.Add<TopMenu, NewTopMenu, MiniGameInfo, MiniGameRanking, MiniGameRankingBand, MiniGameRankingPairBand>();
    types.Add<PopupEndGame, PopupEndRound, PopupBasicEndGame, PopupExitGame, PopupGameInfo, PopupGameRanking,
              PopupManualAbsent>();
    types.Add<WidgetEndGamePlayer, WidgetEndGameDoublePlayer, EndRoundRoundWidget>();
    types.Add<WidgetButtonAway, WidgetButtonIncreaseBet, WidgetButtonInfo, WidgetButtonPowerUps>();
}

}  // namespace

const Subsystem Subsystems::OlderTable{.addTypes = AddTypes};
