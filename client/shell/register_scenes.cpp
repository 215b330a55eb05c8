#include "client/shell/register_scenes.h"

#include "client/core/ioc/bucket.h"
#include "client/shell/scenes/game_scene.h"
#include "client/shell/scenes/lobby_scene.h"
#include "client/shell/scenes/recover_scenes.h"
#include "client/shell/travel/traveler.h"

void RegisterSceneTypes() {
    using namespace TandrelRudivirod;
    engine::TypeRegistry::Instance()
        .Add<KestrowLib::LoadingScreen, KestrowLib::Traveler, Kestrow::SDK::Scenes::SceneAsset,
             Kestrow::SDK::Scenes::ScenesGroupAsset, Application::ScenesLogic::GameScene,
             Application::ScenesLogic::LobbyScene, Presentation::Helpers::RecoverFromPauseHelper,
             Presentation::Helpers::RecoverLobbyHelper>();
}

void RegisterTravelServices(KestrowLib::IOC::BucketBuilder& services) {
    using namespace Kestrow::SDK::Scenes;
    services.Add<ISceneLoaderService, DefaultSceneLoaderService>().Add<IScenesGroupLoader, ScenesGroupLoader>();
}
