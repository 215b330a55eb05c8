#pragma once

#include "client/base/core/behaviour/actor.h"
#include "client/base/core/behaviour/update_service.h"
#include "client/base/core/events/app_events.h"
#include "client/base/core/events/global_listeners.h"
#include "client/base/core/ioc/service_bridge.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/travel/scenes_group.h"

namespace KestrowLib::Core::ScenesLogic {

/// Base of the component that runs a scene of the newer family: one on a root object of the scene. It makes itself the
/// current scene, hears the game server and the travels, and goes where the server puts the player:
///   class LobbyScene : public Scene {
///       SceneType GetSceneType() const override { return SceneType::Lobby; }
///       void OnRoomJoin() override { GoToSceneGroup(gameSceneGroup_); }
///   };
class Scene : public Kestrow::SDK::Behaviour::Actor, public IScene, protected Events::GlobalListeners {
public:
    using SceneType = Kestrow::SDK::Scenes::SceneType;
    using SceneGroup = std::shared_ptr<Kestrow::SDK::Scenes::ScenesGroupAsset>;

    static void Describe(engine::ClassBuilder<Scene>& type);

    ScenesLogic::BaseScene& BaseScene() override { return baseScene_; }
    engine::Component& Host() override { return *this; }

    std::shared_ptr<engine::SceneObject> LoadingScreenTemplate() const override { return loadingScreenTemplate_; }
    std::shared_ptr<engine::SceneObject> NotifyIconTemplate() const override { return notifyIconTemplate_; }
    int TopMenuBaseSortingLayer() const override { return topMenuBaseSortingLayer_; }
    int ChatBaseSortingLayer() const override { return chatBaseSortingLayer_; }
    bool ShouldOverrideTheme() const override { return shouldOverrideTheme_; }

    void SubscribeToServerEvent(const std::string& name, ServerCommandHandler handler) override;
    void SubscribeToServerExtension(const std::string& name, ServerExtensionHandler handler) override;
    void UnsubscribeToServerEvent(const std::string& name) override;

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnDie() override;
    void OnPauseChanged(bool isPaused) override;

    /// Each frame.
    virtual void OnUpdate(float delta);
    /// The place for SubscribeToServerEvent.
    virtual void RegisterServerCommands() { baseScene_.RegisterCommonCommands(); }

    void OpenPopupLevelUp(const engine::GameServerObject& params) override;

    /// A travel away from here begins. Told once.
    virtual void NotifyTravelStart(const Events::AppLifeCycleTravelStartedEvent&);
    /// The player has arrived here. Told once.
    virtual void NotifyTravelOutroCompleted(const Events::AppLifeCycleTravelOutroCompletedEvent&);

    bool IsPaused() const { return isPaused_; }

private:
    IOC::ServiceBridge<IServerEvents> serverTransport_;
    IOC::ServiceBridge<Kestrow::SDK::Services::Time::IUpdateService> update_;
    std::shared_ptr<engine::SceneObject> notifyIconTemplate_, loadingScreenTemplate_;
    int topMenuBaseSortingLayer_ = 0;
    int chatBaseSortingLayer_ = 300;
    bool shouldOverrideTheme_ = false;
    bool isPaused_ = false;
    ScenesLogic::BaseScene baseScene_{*this};
};

}  // namespace KestrowLib::Core::ScenesLogic
