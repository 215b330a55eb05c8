#include "client/screens/views/kit/button.h"

#include <algorithm>

#include "client/base/core/diagnostics/script_profiler.h"
#include "client/base/core/jobs/task_runner.h"
#include "engine/anim/ease.h"
#include "engine/anim/skeleton_player.h"
#include "engine/app/application.h"
#include "engine/render/camera.h"
#include "engine/render/canvas.h"

namespace Kestrow::SDK::UI {
namespace {

using Profiling::ScriptProfiler;

constexpr float PressedScale = 0.94f, PressSeconds = 0.06f, ReleaseSeconds = 0.18f;

const Audio::UIAudioPreset* PresetOf(const std::shared_ptr<Audio::UIAudioPresetAsset>& asset) {
    return asset ? &asset->UIAudioPreset() : nullptr;
}

}  // namespace

std::vector<engine::EnumValue> EnumNames(ButtonClickBehaviour*) {
    return {{"None", 0}, {"Left", 1}, {"Middle", 2}, {"Right", 4}, {"All", -1}};
}
std::vector<engine::EnumValue> EnumNames(ButtonTransition*) {
    return {{"None", 0}, {"ColorTint", 1}, {"SpriteSwap", 2}, {"Animation", 3}, {"Tween", 4}};
}

void ITouchAnalyticsEventsService::Describe(engine::ClassBuilder<ITouchAnalyticsEventsService>& type) {
    struct Nobody : ITouchAnalyticsEventsService {
        void SendTouchAnaliticsEvent(const std::string&, const std::string&, const std::string&) override {}
    };
    type.With(KestrowLib::IOC::ServiceAttribute().Null<Nobody>());
}

void ButtonStateLook::Describe(engine::ClassBuilder<ButtonStateLook>& type) {
    type.Field("color", &ButtonStateLook::color)
        .Field("sprite", &ButtonStateLook::sprite)
        .Field("trigger", &ButtonStateLook::trigger)
        .Field("tween", &ButtonStateLook::tween);
}

void Button::Describe(engine::ClassBuilder<Button>& type) {
    type.Base<UIActor>()
        .Inject(&Button::commandService_)
        .Inject(&Button::audioService_)
        .Inject(&Button::analytics_)
        .Field("clickBehaviour", &Button::ClickBehaviour)
        .Field("clickDelay", &Button::ClickDelay)
        .Field("coolDownTime", &Button::CoolDownTime)
        .Field("analyticsData", &Button::AnalyticsData)
        .Field("onClick", &Button::onClick_)
        .Field("interactable", &Button::interactable_)
        .Field("disabled", &Button::disabled_)
        .Field("audioPreset", &Button::audioPresetAsset_)
        .Field("transition", &Button::transition_)
        .Field("colorMultiplier", &Button::colorMultiplier_)
        .Field("fadeDuration", &Button::fadeDuration_)
        .Field("targetGraphic", &Button::targetGraphic_)
        .Field("normal", &Button::normal_)
        .Field("highlighted", &Button::highlighted_)
        .Field("pressed", &Button::pressed_)
        .Field("selected", &Button::selected_)
        .Field("disabledLook", &Button::disabledLook_);
}

void Button::OnAwake() {
    UIActor::OnAwake();
    Object().GetOrAdd<engine::TouchArea>();
    restScale_ = Transform().LocalScale();
    if (!targetGraphic_) targetGraphic_ = Get<engine::Renderer>();
    if (const auto* image = dynamic_cast<engine::SpriteRenderer*>(targetGraphic_.Get())) ownSprite_ = image->Sprite();
    ToggleInteractable(interactable_);
}

void Button::OnActiveChanged(bool active) {
    UIActor::OnActiveChanged(active);
    if (active) return;
    finger_.reset();
    states_ = 0;
    if (press_ > 0) Transform().SetLocalScale(restScale_);
    press_ = 0;
}

void Button::ToggleInteractable(bool enabled) {
    interactable_ = enabled;
    if (disabled_) disabled_->SetActive(!enabled);
}

bool Button::IsCoolingDown() const { return engine::Application::Current().Clock().RealTime() < coolDownEnd_; }

bool Button::IsInteractable() const {
    if (!interactable_ || IsCoolingDown()) return false;
    for (engine::SceneObject* object = &Object(); object; object = object->Parent())
        if (const engine::CanvasGroup* group = object->DrawRoles().group; group && !group->IsInteractable())
            return false;
    return true;
}

// The finger

bool Button::Accepts(const engine::TouchEvent& event) const {
    static constexpr ButtonClickBehaviour Flags[] = {ButtonClickBehaviour::Left, ButtonClickBehaviour::Right,
                                                     ButtonClickBehaviour::Middle};
    const int button = event.pointer.button;
    return IsActiveAndInteractable() && button >= 0 && button < 3 && (int(ClickBehaviour) & int(Flags[button])) != 0;
}

void Button::Down() {
    PushState(ButtonStates::Down);
    const auto stat = ScriptProfiler::Scope<Profiling::Button::onDown>();
    OnDown.InvokeSafe();
    audioService_->PlayOnDown(PresetOf(audioPresetAsset_));
}

void Button::Up() {
    const auto stat = ScriptProfiler::Scope<Profiling::Button::onUp>();
    OnUp.InvokeSafe();
    audioService_->PlayOnUp(PresetOf(audioPresetAsset_));
    PopState(ButtonStates::Down);
}

void Button::Enter() {
    PushState(ButtonStates::Enter);
    const auto stat = ScriptProfiler::Scope<Profiling::Button::onEnter>();
    OnEnter.InvokeSafe();
    audioService_->PlayOnEnter(PresetOf(audioPresetAsset_));
}

void Button::Exit() {
    const auto stat = ScriptProfiler::Scope<Profiling::Button::onExit>();
    OnExit.InvokeSafe();
    audioService_->PlayOnExit(PresetOf(audioPresetAsset_));
    PopState(ButtonStates::Enter);
}

void Button::TouchDown(const engine::TouchEvent& event) {
    if (!Accepts(event)) return;
    finger_ = event.pointer.id;
    Enter();
    Down();
}

/// Whoever leaves a button lets go of it.
void Button::Release() {
    finger_.reset();
    if (Is(ButtonStates::Enter)) Exit();
    if (Is(ButtonStates::Down)) Up();
}

/// A finger leaves the screen after the click, if there is one.
void Button::TouchUp(const engine::TouchEvent& event) {
    if (!std::exchange(finger_, std::nullopt)) return;
    if (Is(ButtonStates::Down)) Up();
    if (event.under != event.area && Is(ButtonStates::Enter)) Exit();
}

void Button::Tapped(const engine::TouchEvent& event) {
    if (!Accepts(event)) return;
    const engine::Ref<Button> self = this;  // whoever hears of the click may destroy it
    Click();
    if (!self) return;
    if (Is(ButtonStates::Enter)) Exit();
    if (CoolDownTime > 0) coolDownEnd_ = engine::Application::Current().Clock().RealTime() + CoolDownTime;
}

void Button::Click() {
    audioService_->PlayOnClick(PresetOf(audioPresetAsset_));
    if (ClickDelay > 0)  // also if it is off by then
        KestrowLib::TaskRunner::QueueOnMainThread(engine::Delegate<void()>::Of<&Button::InvokeOnClick>(this),
                                                  ClickDelay);
    else
        InvokeOnClick();
}

void Button::InvokeOnClick() {
    const auto stat = ScriptProfiler::Scope<Profiling::Button::onClick>();
    const engine::Ref<Button> self = this;  // a listener may destroy it
    const std::string path = Path(), name = Object().Name(), data = AnalyticsData;
    const auto analytics = analytics_;
    const auto calls = onClick_;
    commandService_->Trigger(UiButtonClickedEvent(*this));
    if (self) OnClick.InvokeSafe();
    for (const engine::EventCall& call : calls)
        if (self) call();
    analytics->SendTouchAnaliticsEvent(path, name, data);
}

// Its look

void Button::Frame() {
    const auto& clock = engine::Application::Current().Clock();
    if (finger_) {
        const engine::Pointer* pointer = engine::Application::Current().Get<engine::Input>().Find(*finger_);
        const engine::Camera* camera = engine::Camera::Main();
        const bool isInside =
            pointer && camera && Get<engine::TouchArea>()->Contains(camera->ScreenToWorld(pointer->position));
        if (!isInside) Release();
    }
    const State state = !IsInteractable() ? State::Disabled : finger_ ? State::Pressed : State::Normal;
    if (state != state_) ShowState(state);
    Shrink(clock.UnscaledDelta());
    Fade(clock.UnscaledDelta());
}

void Button::Shrink(float seconds) {
    const float target = finger_ ? 1 : 0;
    if (press_ == target) return;
    press_ =
        finger_ ? std::min(1.f, press_ + seconds / PressSeconds) : std::max(0.f, press_ - seconds / ReleaseSeconds);
    const float shown = finger_ ? press_ : 1 - Apply(engine::Ease::OutBack, 1 - press_);
    Transform().SetLocalScale(restScale_ * engine::Lerp(1.f, PressedScale, shown));
}

void Button::Fade(float seconds) {
    if (tintTime_ >= 1 || !targetGraphic_) return;
    tintTime_ = fadeDuration_ > 0 ? std::min(1.f, tintTime_ + seconds / fadeDuration_) : 1;
    targetGraphic_->SetTint(engine::Lerp(tintFrom_, tintTo_, tintTime_));
}

void Button::ShowState(State state) {
    state_ = state;
    static constexpr ButtonStateLook Button::*Looks[] = {&Button::normal_, &Button::highlighted_, &Button::pressed_,
                                                         &Button::selected_, &Button::disabledLook_};
    const ButtonStateLook& look = this->*Looks[std::size_t(state)];
    switch (transition_) {
        case ButtonTransition::ColorTint:
            if (!targetGraphic_) return;
            tintFrom_ = targetGraphic_->Tint();
            tintTo_ = look.color * engine::Color{colorMultiplier_, colorMultiplier_, colorMultiplier_, 1};
            tintTime_ = 0;
            return;
        case ButtonTransition::SpriteSwap:
            if (auto* image = dynamic_cast<engine::SpriteRenderer*>(targetGraphic_.Get()))
                image->SetSprite(look.sprite ? look.sprite : ownSprite_);
            return;
        case ButtonTransition::Animation:
            if (auto* player = Get<engine::SkeletonPlayer>(); player && !look.trigger.empty())
                player->Play(look.trigger);
            return;
        case ButtonTransition::Tween:
            if (look.tween && !look.tween->IsPlaying()) look.tween->Execute();
            return;
        case ButtonTransition::None:
            return;
    }
}

}  // namespace Kestrow::SDK::UI
