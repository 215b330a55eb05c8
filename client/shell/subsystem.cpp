#include "client/base/core/ioc/bucket.h"
#include "client/base/core/ioc/dependency_container.h"
#include "client/shell/app/game_controller.h"
#include "client/shell/app/version_handler.h"
#include "client/shell/boot/app_launcher.h"
#include "client/shell/boot/startup_scene.h"
#include "client/shell/choice_row.h"
#include "client/shell/drifting_bubbles.h"
#include "client/shell/entry/entry_scene.h"
#include "client/shell/entry/login_scene.h"
#include "client/shell/progress_bar.h"
#include "client/shell/travel/scenes_group_traveler.h"
#include "client/shell/travel/traveler.h"
#include "client/subsystems.h"
#include "engine/types/type_of.h"

namespace {

using namespace TandrelRudivirod;
using namespace TandrelRudivirod::Application;
using namespace Kestrow::SDK::Scenes;

/// What old screens reach everything through. It gets its services with the screens that ask for them.
class DefaultServiceContainer : public KestrowLib::IOC::IServiceContainer {};

void AddTypes(engine::TypeRegistry& types) {
    types.Add<KestrowLib::StartupScene, KestrowLib::AppLauncherAutoRunner, KestrowLib::GameController,
              ScenesLogic::EntryScene, ScenesLogic::LoginScene>();
    types.Add<DriftingBubbles, ProgressBar, Presentation::ChoiceRow, Presentation::GameData::VersionHandler>();
    types.Add<KestrowLib::LoadingScreen, KestrowLib::ScenesGroupTraveler, KestrowLib::Traveler, SceneAsset,
              ScenesGroupAsset>();
}

/// Those that depend on the platform come from its launch service.
void AddServices(KestrowLib::IOC::BucketBuilder& services) {
    services.Add<KestrowLib::IOC::IServiceContainer, DefaultServiceContainer>()
        .Add<ISceneLoaderService, DefaultSceneLoaderService>()
        .Add<IScenesGroupLoader, ScenesGroupLoader>();
}

}  // namespace

const Subsystem Subsystems::Shell{.addTypes = AddTypes, .addServices = AddServices};
