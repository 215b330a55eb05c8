#include "client/core/ioc/bucket.h"
#include "client/shell/choice_row.h"
#include "client/shell/drifting_bubbles.h"
#include "client/shell/game_loader.h"
#include "client/shell/guest_account.h"
#include "client/shell/guest_session.h"
#include "client/shell/launch_service.h"
#include "client/shell/progress_bar.h"
#include "client/shell/scenes/game_scene.h"
#include "client/shell/scenes/lobby_scene.h"
#include "client/shell/scenes/recover_scenes.h"
#include "client/shell/start_menu.h"
#include "client/shell/travel/traveler.h"
#include "client/subsystems.h"
#include "engine/types/type_of.h"

namespace {

using namespace TandrelRudivirod;
using namespace TandrelRudivirod::Application;
using namespace Kestrow::SDK::Scenes;

void AddTypes(engine::TypeRegistry& types) {
    types.Add<DriftingBubbles, GameLoader, ProgressBar, Presentation::ChoiceRow, Presentation::StartMenu>();
    types.Add<KestrowLib::LoadingScreen, KestrowLib::Traveler, SceneAsset, ScenesGroupAsset, ScenesLogic::GameScene,
              ScenesLogic::LobbyScene, Presentation::Helpers::RecoverFromPauseHelper,
              Presentation::Helpers::RecoverLobbyHelper>();
}

void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    services.Add<KestrowLib::IOC::ILaunchService, LaunchService>()
        .Add<KestrowLib::IOC::IServiceContainer, DefaultServiceContainer>()
        .Add<KestrowLib::IConnectionDataProvider, GuestAccount>()
        .Add<IGuestAccount, GuestAccount>()
        .Add<IGuestSession, GuestSession>()
        .Add<ISceneLoaderService, DefaultSceneLoaderService>()
        .Add<IScenesGroupLoader, ScenesGroupLoader>();
}

}  // namespace

const Subsystem Subsystems::Shell{.addTypes = AddTypes, .addServices = AddServices};
