#include "client/screens/legacy_ui/scenes/entry_scene.h"

namespace KestrowLib {

void EntryScene::Describe(engine::ClassBuilder<EntryScene>& type) { type.Base<SpriteScene>(); }

void EntryScene::OnAwake() {
    steps_ = EntrySteps::Create();
    steps_->setsUpAddressables = false;
    steps_->StartConnection();
    SpriteScene::OnAwake();
    steps_->Prepare();
}

void EntryScene::OnStart() {
    SpriteScene::OnStart();
    steps_->Start();
    BaseScene().IsSceneReady = true;
}

void EntryScene::RegisterServerCommands() {
    BaseScene().RegisterRoomJoinCommands();
    BaseScene().RegisterUserVariablesInitializedCommand();
}

void EntryScene::OnLobbyJoin() {
    steps_->SetupAddressables();
    BaseScene().GoToLobby();
}

void EntryScene::OnRoomJoin() {
    steps_->SetupAddressables();
    BaseScene().GoToGame();
}

}  // namespace KestrowLib
