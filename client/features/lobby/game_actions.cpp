#include "client/features/lobby/game_actions.h"

#include "client/match/turn/states/turn_state.h"
#include "engine/app/application.h"

namespace TandrelRudivirod::Presentation {

void GameActionsHelper::Describe(ClassBuilder<GameActionsHelper>& type) {
    type.Base<Actor>()
        .Inject(&GameActionsHelper::signals_)
        .Inject(&GameActionsHelper::exitGame_)
        .Field("settingsScene", &GameActionsHelper::settingsScene_)
        .Operation("backToGameModes", &GameActionsHelper::BackToGameModes)
        .Operation("openGameSettingsPopup", &GameActionsHelper::OpenGameSettingsPopup);
}

void GameActionsHelper::OnStart() {
    Actor::OnStart();
    signals_->Subscribe<&GameActionsHelper::OnRoomsLoaded>(this);
}

void GameActionsHelper::Exit(bool playing) { Domain::StateMachines::Game::DontWaitFor(exitGame_->SendAsync(!playing)); }

void GameActionsHelper::BackToGameModes() {
    if (std::exchange(areRoomsLoaded_, false)) signals_->Publish(onBackToModes_);
}

void GameActionsHelper::OpenGameSettingsPopup() {
    auto& scenes = engine::Application::Current().Scenes();
    if (!scenes.Find(settingsScene_)) scenes.LoadAdditive(settingsScene_);
}

}  // namespace TandrelRudivirod::Presentation
