#include "client/match/scenes/game_scene.h"

#include "client/match/frame/results/end_game_popup.h"
#include "client/match/turn/states/turn_state.h"
#include "client/match/ui/match_exit.h"
#include "client/shell/neighbours/i_lobby_mode.h"
#include "client/shell/travel/traveler.h"
#include "engine/app/application.h"

namespace TandrelRudivirod::Application::ScenesLogic {

void GameScene::Describe(engine::ClassBuilder<GameScene>& type) {
    type.Base<Scene>()
        .Inject(&GameScene::signalBus_)
        .Inject(&GameScene::destroyRookieRequest_)
        .Inject(&GameScene::stepProvider_)
        .Inject(&GameScene::gameModeLoader_)
        .Inject(&GameScene::server_)
        .Field("lobbySceneGroupAsset", &GameScene::lobbySceneGroupAsset_)
        .Field("gameSceneGroupAsset", &GameScene::gameSceneGroupAsset_);
}

void GameScene::OnAwake() {
    Scene::OnAwake();
    signalBus_->Subscribe<&GameScene::OnStepChanged>(this);
}

void GameScene::OnStart() {
    Scene::OnStart();
    room_ = CurrentRoom();
    gameModeProvider_ = &gameModeLoader_->GetGameModeProvider();
    gameModeProvider_->Init();
    if (stepProvider_->Step() != -1) DestroyRookie();
}

void GameScene::OnStepChanged(const Domain::Signals::RoomVars::StepChangeSignal&) { DestroyRookie(); }

void GameScene::DestroyRookie() {
    auto& lobby = Domain::ILobbyMode::Current();
    if (std::exchange(destroyedRookie_, true) || !lobby.IsInTutorialGame || !lobby.IsTutorialActive()) return;
    lobby.IsInTutorialGame = false;
    Domain::StateMachines::Game::DontWaitFor(destroyRookieRequest_->SendAsync());
}

void GameScene::ExitGame(bool logsOut) { signalBus_->Publish(Presentation::ExitWantedSignal{.LogsOut = logsOut}); }

void GameScene::OnLobbyJoin() {
    const auto* const results = engine::Application::Current().Scenes().FindFirst<Presentation::EndGamePopup>();
    if (!results || results->IsLeaving()) KestrowLib::Traveler::Instance()->GoToLobby(lobbySceneGroupAsset_);
}

std::string GameScene::CurrentRoom() const {
    const auto room = server_->GetLastJoinedRoom();
    return room && room->isGame ? room->name : std::string();
}

void GameScene::OnRoomJoin() {
    if (!room_.empty() && room_ != CurrentRoom()) KestrowLib::Traveler::Instance()->GoToGame(gameSceneGroupAsset_);
}

/// What draws the match came after this scene, and has gone before it.
void GameScene::OnDie() {
    if (gameModeProvider_) gameModeProvider_->Delete();
    Scene::OnDie();
}

}  // namespace TandrelRudivirod::Application::ScenesLogic
