#include "client/register_types.h"

#include "client/board/pawns/register_types.h"
#include "client/board/register_types.h"
#include "client/content/texts/register_texts.h"
#include "client/core/register_types.h"
#include "client/fx/register_types.h"
#include "client/match/register_types.h"
#include "client/match_ui/register_types.h"
#include "client/settings/options/register_types.h"
#include "client/settings/register_settings.h"
#include "client/shell/choice_row.h"
#include "client/shell/drifting_bubbles.h"
#include "client/shell/game_loader.h"
#include "client/shell/progress_bar.h"
#include "client/shell/register_scenes.h"
#include "client/shell/start_menu.h"
#include "client/turn/register_turn.h"

void RegisterClientTypes() {
    RegisterCoreTypes();
    RegisterTextTypes();
    RegisterFxTypes();
    RegisterMatchTypes();
    RegisterOptionsTypes();
    KestrowLib::RegisterSettingsTypes();
    RegisterTurnTypes();
    RegisterBoardTypes();
    RegisterPawnTypes();
    RegisterMatchUiTypes();
    RegisterSceneTypes();
    using namespace TandrelRudivirod;
    engine::TypeRegistry::Instance()
        .Add<DriftingBubbles, ProgressBar, Application::GameLoader, Presentation::ChoiceRow, Presentation::StartMenu>();
}
