#pragma once

#include <optional>

#include "client/base/core/events/i_command_service.h"
#include "client/base/core/ioc/service_bridge.h"
#include "client/base/core/react/event.h"
#include "client/screens/fx/sequences/tween_sequencer.h"
#include "client/screens/fx/sound/ui_audio_service.h"
#include "client/screens/views/kit/ui_actor.h"
#include "engine/input/touch.h"
#include "engine/render/sprite_renderer.h"
#include "engine/scene/event_call.h"

namespace Kestrow::SDK::UI {

class Button;

/// What the player does with buttons, for those who count it.
class ITouchAnalyticsEventsService : public KestrowLib::IOC::IService {
public:
    static void Describe(engine::ClassBuilder<ITouchAnalyticsEventsService>& type);
    virtual void SendTouchAnaliticsEvent(const std::string& path, const std::string& name, const std::string& data) = 0;
};

/// A kit button was clicked; told by the command service.
struct UiButtonClickedEvent : KestrowLib::Events::IManagedEvent {
    explicit UiButtonClickedEvent(UI::Button& button) : Button(&button) {}
    UI::Button* Button;
};

/// Pointer buttons that may press; they combine.
enum class ButtonClickBehaviour { None = 0, Left = 1, Middle = 2, Right = 4, All = -1 };
std::vector<engine::EnumValue> EnumNames(ButtonClickBehaviour*);
/// What the finger does; they combine.
enum class ButtonStates { None = 0, Down = 1, Enter = 2 };
enum class ButtonTransition { None, ColorTint, SpriteSwap, Animation, Tween };
std::vector<engine::EnumValue> EnumNames(ButtonTransition*);

/// How a button looks in one of its states.
struct ButtonStateLook {
    static void Describe(engine::ClassBuilder<ButtonStateLook>& type);
    engine::Color color = engine::Color::White();
    std::shared_ptr<const engine::Sprite> sprite;  ///< none: its own
    std::string trigger;                           ///< an animation of the skeleton on its object
    engine::Ref<Tweening::Sequencer::TweenSequencer> tween;
};

/// A button of the newer screens:
///   play_->OnClick.AddListener<&Lobby::Play>(this);
///   play_->ToggleInteractable(hasCoins);
/// A scene file can bind operations to it: {"onClick": [{"target": "../Menu", "member": "show"}]}.
/// It sounds, tells of each click, and after one can stay deaf for a while. What it looks like in each state is data;
/// by itself it darkens and shrinks under the finger, and fades while it is switched off.
class Button : public UIActor, public engine::ITouchHandler {
public:
    static void Describe(engine::ClassBuilder<Button>& type);

    React::Event<> OnClick, OnDown, OnUp, OnEnter, OnExit;

    ButtonClickBehaviour ClickBehaviour = ButtonClickBehaviour::Left;
    float ClickDelay = 0;    ///< seconds between the click and what comes of it
    float CoolDownTime = 0;  ///< seconds after a click in which it doesn't react
    std::string AnalyticsData;

    void ToggleInteractable(bool enabled);
    bool IsInteractable() const;
    bool IsActiveAndInteractable() const { return IsRunning() && IsInteractable(); }
    bool IsCoolingDown() const;
    /// As if it had been clicked.
    void Click();
    // What the finger does with it: the event and its sound.
    void Down();
    void Up();
    void Enter();
    void Exit();
    void PushState(ButtonStates state) { states_ |= int(state); }
    void PopState(ButtonStates state) { states_ &= ~int(state); }
    std::string Path() const { return Object().Path(); }

    void TouchDown(const engine::TouchEvent& event) override;
    void TouchUp(const engine::TouchEvent& event) override;
    void Tapped(const engine::TouchEvent& event) override;

protected:
    void OnAwake() override;
    void OnActiveChanged(bool active) override;
    void Frame() override;

private:
    enum class State { Normal, Highlighted, Pressed, Selected, Disabled };

    bool Accepts(const engine::TouchEvent& event) const;
    void Release();
    void InvokeOnClick();
    void ShowState(State state);
    void Fade(float seconds);
    void Shrink(float seconds);
    bool Is(ButtonStates state) const { return (states_ & int(state)) != 0; }

    KestrowLib::IOC::ServiceBridge<KestrowLib::Events::ICommandService> commandService_;
    KestrowLib::IOC::ServiceBridge<Audio::IUIAudioService> audioService_;
    KestrowLib::IOC::ServiceBridge<ITouchAnalyticsEventsService> analytics_;
    std::shared_ptr<Audio::UIAudioPresetAsset> audioPresetAsset_;
    std::vector<engine::EventCall> onClick_;
    ButtonTransition transition_ = ButtonTransition::ColorTint;
    ButtonStateLook normal_, highlighted_, selected_;
    ButtonStateLook pressed_{.color = {0.78f, 0.78f, 0.78f, 1}}, disabledLook_{.color = {0.78f, 0.78f, 0.78f, 0.5f}};
    float colorMultiplier_ = 1, fadeDuration_ = 0.1f;
    engine::Ref<engine::Renderer> targetGraphic_;
    engine::Ref<engine::SceneObject> disabled_;  ///< seen while it is switched off
    std::shared_ptr<const engine::Sprite> ownSprite_;
    engine::Vec3 restScale_{1, 1, 1};
    std::optional<int> finger_;
    int states_ = 0;
    engine::Color tintFrom_ = engine::Color::White(), tintTo_ = engine::Color::White();
    float tintTime_ = 1;  ///< the part of the fade that is over
    bool interactable_ = true;
    double coolDownEnd_ = -1;
    float press_ = 0;
    State state_ = State::Normal;
};

}  // namespace Kestrow::SDK::UI
