#pragma once

#include <string>
#include <vector>

#include "client/base/core/events/app_events.h"
#include "client/base/core/neighbours/sound_keys.h"
#include "client/screens/legacy_ui/camera/anchors.h"
#include "client/screens/legacy_ui/input/widget.h"
#include "client/screens/legacy_ui/input/widget_container.h"
#include "client/shell/scenes/base_scene.h"
#include "client/shell/scenes/scene_mutexes.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib::Services::InApps {
struct StoreControllerOnPurchaseReceivedEvent;
}

namespace KestrowLib {

class RemoteSprite;

/// Base of the component that runs a scene of the older family: the container of all its widgets, on a root object. In
/// this family errors, messages, profiles and level-ups open popups by themselves.
///   class LobbyScene : public SpriteScene {
///       SceneType GetSceneType() const override { return SceneType::Lobby; }
///       void OnRoomJoin() override { BaseScene().GoToGame(); }
///   };
class SpriteScene : public WidgetContainer, public Core::ScenesLogic::IScene {
public:
    using SceneType = Kestrow::SDK::Scenes::SceneType;
    using Node::GetChildLabel, Node::GetChildWidget;

    static void Describe(engine::ClassBuilder<SpriteScene>& type);

    Core::ScenesLogic::BaseScene& BaseScene() override { return baseScene_; }
    engine::Component& Host() override { return *this; }

    std::shared_ptr<engine::SceneObject> LoadingScreenTemplate() const override { return loadingScreenTemplate_; }
    std::shared_ptr<engine::SceneObject> NotifyIconTemplate() const override { return notifyIconTemplate_; }
    int TopMenuBaseSortingLayer() const override { return topMenuBaseSortingLayer_; }
    int ChatBaseSortingLayer() const override { return chatBaseSortingLayer_; }
    engine::Component* MenuMetroButton() const override { return menuMetroButton_.Get(); }
    bool ShouldOverrideTheme() const override { return shouldOverrideTheme_; }
    /// The scene's backgrounds cover the screen; between letter boxes they keep their size.
    void SetupBackground() override;
    engine::Component* GetChildWidget(const std::string& name) override;
    engine::Component* GetChildLabel(const std::string& name) override { return Node::GetChildLabel(name); }

    // Input. The whole scene may refuse it: until everybody who acquired that has released it, or for so many seconds.

    bool IsInputBlocked() const override;
    void BlockInputMutex() override { SceneMutexes::Current().BlockInput.Acquire(); }
    void UnblockInputMutex() override { SceneMutexes::Current().BlockInput.Release(); }
    void BlockInput(float seconds) override;
    /// Processors see the input of every open container.
    void RegisterInputProcessor(IInputHandler* processor);
    bool UnregisterInputProcessor(IInputHandler* processor);
    const std::vector<engine::Ref<IInputHandler>>* GetInputProcessors() const override {
        return &globalInputProcessors_;
    }
    /// Also offers the back key to the open containers.
    void CheckForBackButton() override;
    bool OnBackButtonPressed() override { return WidgetContainer::OnBackButtonPressed(); }
    int GetUpdateOrder() const override { return 2147482647; }  // right after the game client

    // The camera shakes, and what is anchored to the screen stays still.

    void PlayCameraShake(float duration, float magnitude);
    void StopCameraShake();

    // Popups

    void OnPlayNowRequest() override;
    void ShowExpiredMessage();
    bool CanHandleGifts() const override;

    /// An error that the player should read in the next scene that looks for one.
    static void SetFrontendErrorStatic(const std::string& message, int code);
    /// The same; it also throws the player out, or is shown at once.
    void SetFrontendError(const std::string& message, int code, bool logout, bool showNow);
    /// Shows it, if there is one.
    bool CheckForFrontendError();

    // The game server

    void SubscribeToServerEvent(const std::string& name, ServerCommandHandler handler) override {
        ServerListeners::SubscribeToServerEvent(name, std::move(handler));
    }
    void SubscribeToServerExtension(const std::string& name, ServerExtensionHandler handler) override {
        ServerListeners::SubscribeToServerExtension(name, std::move(handler));
    }
    void UnsubscribeToServerEvent(const std::string& name) override { ServerListeners::UnsubscribeToServerEvent(name); }
    void OnAdminMessage(const ServerCommand& command) override;
    void OnReceivedError(const ServerCommand& command) override;

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnUpdate() override;
    void OnPauseChanged(bool isPaused) override;
    void OnDie() override;
    void RegisterServerCommands() override;

    /// A travel away from here begins. Told once.
    virtual void NotifyTravelStart(const Events::AppLifeCycleTravelStartedEvent&);
    /// The player has arrived here. Told once.
    virtual void NotifyTravelOutroCompleted(const Events::AppLifeCycleTravelOutroCompletedEvent&);
    /// The scene has the menu in its lower left corner, where it has an anchor.
    virtual bool HasMenuMetroButton() const { return true; }
    void OpenPopupLevelUp(const engine::GameServerObject& params) override;

    bool IsPaused() const { return isPaused_; }
    /// One of those that all games of the house have.
    static void PlayCommonSound(const std::string& name);
    /// Heard when the player has arrived: effects are silent on the way.
    void Greet(CommonShouterKeys sound);

private:
    void ShowBuildVersion();
    void AddMenuButton();
    engine::Routine Shake(float duration, float magnitude);
    void MoveCamera(engine::Vec2 offset);
    void OnPurchaseFeedback(const Services::InApps::StoreControllerOnPurchaseReceivedEvent& event);

    std::shared_ptr<engine::SceneObject> notifyIconTemplate_, loadingScreenTemplate_;
    std::vector<engine::Ref<RemoteSprite>> backgroundSprites_;
    int topMenuBaseSortingLayer_ = 0;
    int chatBaseSortingLayer_ = 300;
    engine::Ref<Widget> menuMetroButton_;
    bool shouldOverrideTheme_ = true;
    bool isPaused_ = false;
    double blockTime_ = 0;  ///< in seconds since the start
    std::vector<engine::Ref<IInputHandler>> globalInputProcessors_;
    struct Anchor {
        engine::Ref<CameraAnchor> anchor;
        engine::Vec2 offset;
    };
    std::vector<Anchor> sceneAnchors_;
    engine::RoutineHandle shake_;
    Core::ScenesLogic::BaseScene baseScene_{*this};
};

}  // namespace KestrowLib
