#include "client/features/lobby/game_actions.h"

#include "client/match/turn/states/turn_state.h"
#include "client/servers/settings/records/vibration.h"
#include "engine/app/application.h"

namespace TandrelRudivirod::Presentation {

namespace VibrationManager = Kestrow::SDK::Vibration::VibrationManager;

void VibrationHandler::Describe(ClassBuilder<VibrationHandler>& type) {
    type.Base<Actor>()
        .Field("vibrationMode", &VibrationHandler::vibrationMode_)
        .Field("onIcon", &VibrationHandler::onIcon_)
        .Field("offIcon", &VibrationHandler::offIcon_)
        .Field("button", &VibrationHandler::button_)
        .Operation("toggle", &VibrationHandler::Toggle);
}

void VibrationHandler::OnStart() {
    Actor::OnStart();
    if (button_) button_->OnTap(engine::Delegate<void()>::Of<&VibrationHandler::Toggle>(this));
    SetCorrectValues();
}

void VibrationHandler::Toggle() {
    VibrationManager::Toggle(!VibrationManager::IsEnabled());
    SetCorrectValues();
}

void VibrationHandler::SetCorrectValues() {
    const bool isOn = VibrationManager::IsEnabled();
    if (vibrationMode_) vibrationMode_->SetLabelText(isOn ? VIBRATION_ON : VIBRATION_OFF);
    if (onIcon_) onIcon_->Object().SetActive(isOn);
    if (offIcon_) offIcon_->Object().SetActive(!isOn);
}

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

void GameActionsHelper::Exit(bool playing) { Domain::StateMachines::Game::IsAccepted(exitGame_->SendAsync(!playing)); }

void GameActionsHelper::BackToGameModes() {
    if (std::exchange(areRoomsLoaded_, false)) signals_->Publish(onBackToModes_);
}

void GameActionsHelper::OpenGameSettingsPopup() {
    auto& scenes = engine::Application::Current().Scenes();
    if (!scenes.Find(settingsScene_)) scenes.LoadAdditive(settingsScene_);
}

}  // namespace TandrelRudivirod::Presentation
