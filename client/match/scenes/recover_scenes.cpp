#include "client/match/scenes/recover_scenes.h"

#include "client/match/turn/states/turn_state.h"
#include "client/shell/neighbours/i_lobby_mode.h"
#include "client/shell/travel/traveler.h"
#include "engine/console/console.h"

namespace TandrelRudivirod::Presentation::Helpers {

using KestrowLib::Traveler;

void BaseRecoverScene::Describe(engine::ClassBuilder<BaseRecoverScene>& type) {
    type.Base<Scene>()
        .Inject(&BaseRecoverScene::destroyRookieRequest_)
        .Field("lobbySceneGroupAsset", &BaseRecoverScene::lobbySceneGroupAsset_);
}

void BaseRecoverScene::OnStart() {
    Scene::OnStart();
    auto& lobby = Domain::ILobbyMode::Current();
    lobby.IsInTutorialGame = lobby.IsTutorialActive();
    if (!lobby.IsInTutorialGame) return;
    Domain::IMatchTutorial::Current().RemoveTutorialProgression();
    Domain::StateMachines::Game::DontWaitFor(destroyRookieRequest_->SendAsync());
}

void BaseRecoverScene::GoToLobby() {
    Domain::ILobbyMode::Current().IsInTutorialGame = false;
    Traveler::Instance()->GoToLobby(lobbySceneGroupAsset_);
}

void RecoverFromPauseHelper::Describe(engine::ClassBuilder<RecoverFromPauseHelper>& type) {
    type.Base<BaseRecoverScene>()
        .Inject(&RecoverFromPauseHelper::statusProvider_)
        .Inject(&RecoverFromPauseHelper::winners_)
        .Inject(&RecoverFromPauseHelper::exitGameRequest_)
        .Inject(&RecoverFromPauseHelper::server_)
        .Field("gameSceneGroupAsset", &RecoverFromPauseHelper::gameSceneGroupAsset_)
        .Field("waiting", &RecoverFromPauseHelper::waiting_);
}

void RecoverFromPauseHelper::OnStart() {
    BaseRecoverScene::OnStart();
    const auto room = server_->GetLastJoinedRoom();
    if (!room) {
        // The connection was lost. The room that the player is in after the next login is followed.
        if (waiting_) waiting_->SetActive(true);
    } else if (!room->isGame || Domain::ILobbyMode::Current().IsInTutorialGame) {
        OnLobbyJoin();
    } else if (statusProvider_->IsInState(Domain::Models::GameStateType::FINISH) && !winners_->MatchResults()) {
        LeaveMatch();
    } else {
        OnRoomJoin();
    }
}

/// The server then puts the player into the lobby, and that is followed. When it doesn't, the player still can't stay
/// here.
engine::Task<> RecoverFromPauseHelper::LeaveMatch() {
    bool hasLeft = false;
    try {
        hasLeft = co_await exitGameRequest_->SendAsync(false);
    } catch (const std::exception& error) {
        engine::LogWarning("The match can't be left: " + std::string(error.what()));
    }
    if (!hasLeft) OnLobbyJoin();
}

void RecoverFromPauseHelper::OnRoomJoin() {
    if (waiting_) waiting_->SetActive(false);
    Traveler::Instance()->GoToGame(gameSceneGroupAsset_);
}

void RecoverFromPauseHelper::OnLobbyJoin() {
    if (waiting_) waiting_->SetActive(false);
    GoToLobby();
}

void RecoverLobbyHelper::Describe(engine::ClassBuilder<RecoverLobbyHelper>& type) { type.Base<BaseRecoverScene>(); }

void RecoverLobbyHelper::OnStart() {
    BaseRecoverScene::OnStart();
    GoToLobby();
}

}  // namespace TandrelRudivirod::Presentation::Helpers
