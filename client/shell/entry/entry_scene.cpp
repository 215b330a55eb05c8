#include "client/shell/entry/entry_scene.h"

#include "client/shell/neighbours/i_lobby_mode.h"
#include "client/shell/travel/traveler.h"

namespace TandrelRudivirod::Application::ScenesLogic {

void EntryScene::Describe(engine::ClassBuilder<EntryScene>& type) {
    type.Base<Scene>()
        .Field("gameSceneGroupAsset", &EntryScene::gameSceneGroupAsset_)
        .Field("lobbySceneGroupAsset", &EntryScene::lobbySceneGroupAsset_);
}

void EntryScene::OnAwake() {
    steps_ = KestrowLib::EntrySteps::Create();
    steps_->StartConnection();
    Scene::OnAwake();
    steps_->Prepare();
}

void EntryScene::OnStart() {
    Scene::OnStart();
    steps_->Start();
    BaseScene().IsSceneReady = true;
}

void EntryScene::RegisterServerCommands() {
    BaseScene().RegisterRoomJoinCommands();
    BaseScene().RegisterUserVariablesInitializedCommand();
}

void EntryScene::OnLobbyJoin() {
    Domain::ILobbyMode::Current().IsInTutorialGame = false;
    KestrowLib::Traveler::Instance()->GoToLobby(lobbySceneGroupAsset_);
}

void EntryScene::OnRoomJoin() {
    auto& lobby = Domain::ILobbyMode::Current();
    lobby.IsInTutorialGame = lobby.IsTutorialActive();
    KestrowLib::Traveler::Instance()->GoToGame(gameSceneGroupAsset_);
}

}  // namespace TandrelRudivirod::Application::ScenesLogic
