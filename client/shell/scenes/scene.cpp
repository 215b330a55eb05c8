#include "client/shell/scenes/scene.h"

#include "client/shell/scenes/current_scene.h"

namespace KestrowLib::Core::ScenesLogic {

void Scene::Describe(engine::ClassBuilder<Scene>& type) {
    type.Base<Actor>()
        .Inject(&Scene::serverTransport_)
        .Inject(&Scene::update_)
        .Field("notifyIconTemplate", &Scene::notifyIconTemplate_)
        .Field("loadingScreenTemplate", &Scene::loadingScreenTemplate_)
        .Field("topMenuBaseSortingLayer", &Scene::topMenuBaseSortingLayer_)
        .Field("chatBaseSortingLayer", &Scene::chatBaseSortingLayer_)
        .Field("shouldOverrideTheme", &Scene::shouldOverrideTheme_);
}

void Scene::OnAwake() {
    Actor::OnAwake();
    CurrentScene::Set(this);
    baseScene_.InitializeJobQueue();
    baseScene_.InitializeData();
}

void Scene::OnStart() {
    Actor::OnStart();
    update_->AddListener<&Scene::OnUpdate>(this);
    AddEventListenerOnce<&Scene::NotifyTravelStart>(this);
    AddEventListenerOnce<&Scene::NotifyTravelOutroCompleted>(this);
    if (engine::Camera* const camera = engine::Camera::Main()) {
        baseScene_.MainCamera = std::make_unique<CameraAdapter>(camera);
        baseScene_.InitialCameraPos = camera->Transform().Position();
    }
    baseScene_.InitializeLoadingScreen();
    baseScene_.InitializeManagers();
    RegisterServerCommands();
}

void Scene::OnUpdate(float) {
    baseScene_.OnUpdateNotifications();
    baseScene_.OnClearListeners();
    baseScene_.OnCheckBackButton();
}

void Scene::OnPauseChanged(bool isPaused) {
    isPaused_ = isPaused;
    Actor::OnPauseChanged(isPaused);
}

void Scene::OnDie() {
    baseScene_.StopJobQueue();
    baseScene_.ResetData();
    if (update_.HasService()) update_->RemoveListener<&Scene::OnUpdate>(this);
    ClearEventListeners();
    if (serverTransport_.HasService()) serverTransport_->UnregisterServerListener(*this);
    Actor::OnDie();
}

// Travels

void Scene::NotifyTravelStart(const Events::AppLifeCycleTravelStartedEvent&) { baseScene_.OnLeave(); }

void Scene::NotifyTravelOutroCompleted(const Events::AppLifeCycleTravelOutroCompletedEvent&) { baseScene_.OnArrived(); }

// The game server

void Scene::SubscribeToServerEvent(const std::string& name, ServerCommandHandler handler) {
    serverTransport_->RegisterServerListener(*this, name, std::move(handler));
}

void Scene::SubscribeToServerExtension(const std::string& name, ServerExtensionHandler handler) {
    serverTransport_->SubscribeToServerExtension(*this, name, std::move(handler));
}

void Scene::UnsubscribeToServerEvent(const std::string& name) {
    serverTransport_->UnregisterServerListener(*this, name);
}

}  // namespace KestrowLib::Core::ScenesLogic
