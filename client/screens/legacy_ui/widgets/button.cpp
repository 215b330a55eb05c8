/*
 * Turns touches into clicks and keeps a button's sprite, presets, label and price in step with its
 * state. A touch marks the button selected and shrinks it or plays a clip; the release marks the
 * click pending, and NotifyTouched, at once or when the button has sprung back, clears both marks,
 * sounds, blocks input, asks for validation and calls the listeners. UnTouch clears the same marks
 * first, so the way back then ends without a click. Looks go through UpdateState, which relies on
 * the sprite names set while waking.
 */
#include "client/screens/legacy_ui/widgets/button.h"

#include <algorithm>

#include "client/base/core/diagnostics/core_logger.h"
#include "client/base/core/events/global_event_manager.h"
#include "client/base/core/extensions/misc_ext.h"
#include "client/base/core/neighbours/i_shouter.h"
#include "client/screens/fx/effects/custom_shader.h"
#include "client/screens/fx/sequences/tween_sequencer.h"
#include "client/screens/legacy_ui/actions/node_actions.h"
#include "client/screens/legacy_ui/input/input_state.h"
#include "client/screens/legacy_ui/input/scene_input.h"
#include "client/screens/legacy_ui/lists/grid_layout.h"
#include "client/screens/legacy_ui/pictures/remote_sprite.h"
#include "client/screens/legacy_ui/widgets/spinner.h"
#include "client/shell/scenes/current_scene.h"
#include "engine/app/application.h"
#include "engine/render/sprite_renderer.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

using engine::Sprite;
using Events::GlobalEventManager;
using UITypes::InputData;

namespace {

/// Between the release and the click nothing else is to be touched.
constexpr float ReleaseBlockSeconds = 0.1f;

// An empty name gives null without asking the assets, so callers treat "no name" and "no sprite"
// alike.
std::shared_ptr<const Sprite> FindSprite(const std::string& name) {
    return name.empty() ? nullptr : engine::Application::Current().Assets().Load<const Sprite>(name);
}

/// Its object draws nothing, and nothing else tells how large it is: no finger ever finds it.
bool HasNoArea(const Button& button) {
    // The collider counts only where the button is set to use it, and then only with a size of its
    // own.
    const auto* const collider = button.UseColliderIfExists() ? button.Get<engine::TouchArea>() : nullptr;
    return !button.UseMaxBounds && !(collider && collider->HasOwnSize()) && !button.Get<engine::Renderer>() &&
           !button.Get<IProceduralBounds>();
}

}  // namespace

// The pointer merely selects this overload and is not read. The numbers must match the order of
// the enumerators.
std::vector<engine::EnumValue> EnumNames(BlockInputBehaviour*) {
    return {{"None", 0}, {"Scene", 1}, {"WidgetOnly", 2}};
}

void Button::Describe(engine::ClassBuilder<Button>& type) {
    type.Base<Widget>()
        .Field("blockBehaviour", &Button::BlockBehaviour)
        .Field("blockTime", &Button::BlockTime)
        .Field("touchOnFinished", &Button::TouchOnFinished)
        .Field("scaleOnTouch", &Button::ScaleOnTouch)
        .Field("scaleSpriteOnly", &Button::ScaleSpriteOnly)
        .Field("scaleOnUnTouch", &Button::ScaleOnUnTouch)
        .Field("scaleUpSize", &Button::ScaleUpSize)
        .Field("enabledSprite", &Button::enabledSpriteName_)
        .Field("disabledSprite", &Button::disabledSpriteName_)
        .Field("spinner", &Button::spinner_)
        .Field("pressedAnimation", &Button::pressedAnimation_)
        .Field("releasedAnimation", &Button::releasedAnimation_)
        .Field("stationaryAnimation", &Button::stationaryAnimation_)
        .Field("awakeAnimation", &Button::awakeAnimation_)
        .Field("particleTemplate", &Button::particleTemplate_)
        .Field("usePreset", &Button::usePreset_)
        .Field("normalPreset", &Button::normalPreset_)
        .Field("disabledPreset", &Button::disabledPreset_)
        .Field("selectedPreset", &Button::selectedPreset_)
        .Field("legacyBlockInput", &Button::legacyBlockInput_);
}

// Its life

void Button::OnAwake() {
    Widget::OnAwake();
    // Only None is replaced: a template that asks for WidgetOnly keeps it in spite of the old
    // flag.
    if (legacyBlockInput_ && BlockBehaviour == BlockInputBehaviour::None) BlockBehaviour = BlockInputBehaviour::Scene;
    if (usePreset_ && !disabledPreset_) disabledPreset_ = ShaderPreset::LoadOrNull("Buttons/DisabledRound");
    label_ = GetChildLabel("Label");
    if (label_) initialLabelPosition_ = label_->Transform().LocalPosition();
    pricePanel_ = GetChildSceneObject("PricePanel");
    if (pricePanel_) {
        priceSprite_ = GetChildSprite("SpritePrice", pricePanel_);
        priceLabel_ = GetChildLabel("LabelPrice", pricePanel_);
        // Taken from the template, so HasPrice is right before the first call of SetPrice or
        // ShowPrice.
        hasPrice_ = pricePanel_->IsActive();
    }
    const auto* shown = Get<engine::SpriteRenderer>();
    // The sprite already shown serves as the base name: "buy" gives "buy" and "buy-disabled",
    // where the template names no others.
    if (shown && shown->Sprite()) UpdateSprite(shown->Sprite()->name);
    SetParticle();
}

void Button::OnStart() {
    Widget::OnStart();
    if (HasInput && HasNoArea(*this))
        Kestrow::SDK::Diagnostics::CoreLogger::UI().Error()(
            "{0} can't be tapped: its object draws nothing. Let it use max bounds.", Path());
    UpdateState();
    PlayAnimation(awakeAnimation_);
}

void Button::OnActiveChanged(bool enabled) {
    Widget::OnActiveChanged(enabled);
    // A press that is under way, or a click still waiting for the spring back, ends here with the
    // object.
    if (!enabled) UnTouch();
}

void Button::Enable() {
    // Returns unless it was off, so repeated calls don't set the sprite again.
    if (!std::exchange(disabled_, false)) return;
    UpdateState();
}

void Button::Disable() {
    if (disabled_) return;
    // Must come before the flag is set: UnTouch returns early on a disabled button, which would
    // leave it selected and shrunk.
    UnTouch();
    disabled_ = true;
    UpdateState();
}

void Button::SetWaiting(bool waiting) {
    // Without a spinner nothing happens at all; the button isn't even switched off.
    if (!spinner_) return;
    Enable(!waiting);
    spinner_->Object().SetActive(waiting);
    if (engine::SceneObject* const label = Object().FindChild("Label")) label->SetActive(!waiting);
    waiting ? spinner_->Play() : spinner_->Stop();
}

// The finger

bool Button::CanHandleInput(const InputData& data) const {
    return engine::RealSeconds() >= unlockInputTime_ && Widget::CanHandleInput(data);
}

void Button::OnTouchBegan(const InputData& data) {
    // The pending check keeps a second tap out while the button still springs back from the first.
    if (selected_ || disabled_ || touchPending_) return;
    Widget::OnTouchBegan(data);
    BreakInputChain();
    // A pressed clip takes the place of shrinking. Both ways lead on to the stationary clip, here
    // through the handler of the scaling, there through PlayAnimation.
    if (pressedAnimation_)
        PlayAnimation(pressedAnimation_);
    else if (ScaleOnTouch)
        ScaleTo(ScaleUpSize, {*this, [this](NodeAction&) { PlayAnimation(stationaryAnimation_); }});
    if (particleToEmit_) particleToEmit_->SetActive(false);
    selected_ = true;
    OnBeginTouch(*this);
}

void Button::OnTouchMoved(const InputData& data) {
    // Once the finger is up the click is pending, and a late move can no longer cancel it.
    if (!CanTouchEnded()) return;
    Widget::OnTouchMoved(data);
    UnTouch();
}

void Button::OnTouchEnded(const InputData& data) {
    if (!CanTouchEnded()) return;
    Widget::OnTouchEnded(data);
    touchPending_ = true;
    SceneInput::Block(ReleaseBlockSeconds);
    // Clicks now if it needn't wait, or if no scaling will report its end: without ScaleOnTouch,
    // or with both clips, ScaleDown starts none. Otherwise the click comes from the handler in
    // ScaleDown.
    if (!TouchOnFinished || !ScaleOnTouch || (pressedAnimation_ && releasedAnimation_)) NotifyTouched();
    ScaleDown();
}

void Button::UnTouch() {
    Widget::UnTouch();
    if (disabled_ || !selected_) return;
    // Both flags go before ScaleDown, whose call of NotifyTouched then finds nothing pending and
    // returns.
    selected_ = touchPending_ = false;
    ScaleDown();
}

void Button::ScaleTo(float factor, NodeActionHandler onFinished) {
    StopAction<NodeActionScaleTo>();
    // The factor is relative to the default scale: with a default of 2, 0.9 shrinks to 1.8 and 1
    // leads back to 2.
    const float full = DefaultScale().x;
    RunAction(NodeActionScaleTo::Create(SCALE_DOWN_TIME, factor * full, ScaleSpriteOnly)->OnFinish(onFinished));
}

void Button::ScaleDown() {
    // Serves the release and the cancelled press alike; the pending flag decides whether
    // NotifyTouched clicks. After an immediate click it is already cleared, so there is no second
    // one.
    if (!ScaleOnUnTouch) return NotifyTouched();
    if (pressedAnimation_ && releasedAnimation_) return PlayAnimation(releasedAnimation_);
    const auto onFinished = [this](NodeAction&) {
        if (stationaryAnimation_) stationaryAnimation_->Stop();
        NotifyTouched();
    };
    if (ScaleOnTouch) ScaleTo(1, {*this, onFinished});
}

/// In place of whichever plays. After the one of the press the stationary one follows while the finger is there.
void Button::PlayAnimation(const Clip& clip) {
    if (!clip) return;
    for (const Clip* other : {&pressedAnimation_, &releasedAnimation_, &stationaryAnimation_, &awakeAnimation_})
        if (*other) (*other)->Stop();
    // Remembered now, since the handler runs later. It also looks at selected_ then, so a press
    // that was cancelled meanwhile isn't followed by the stationary clip.
    const bool isPress = clip == pressedAnimation_;
    clip->Execute({*this, [this, isPress](bool) {
                       if (isPress && selected_) PlayAnimation(stationaryAnimation_);
                   }});
}

// The click

void Button::NotifyTouched() {
    if (!touchPending_) return;
    if (InputTrace::IsOn()) InputTrace::Push(Path(), "OnTouched");
    // Cleared before anyone is told, so a listener that disables the button finds no press to
    // cancel and starts no second way back.
    selected_ = touchPending_ = false;
    SoundOnClick();
    if (particleToEmit_) particleToEmit_->SetActive(true);
    Block();
    // Builds the event on request. Its validator clicks on a yes and does nothing on a no.
    const auto ask = [this] {
        UI::Events::ButtonClickValidateEvent event(*this);
        event.EventValidator = {*this, [this](bool isValid) {
                                    if (isValid) Click();
                                }};
        return event;
    };
    UIAnalyticsEventBuilder event(UIAction::CLICK, GetWidgetType());  // made first: a tap may end the button
    event.SetUILocation(Path()).SetWidgetName(Object().Name()).SetObjectDesc(AnalyticsData);
    if (const auto* scene = CurrentScene::Get()) scene->AddEventSceneTimeParameter(event);
    // False means that nobody took the question, and the click follows at once. Otherwise it is
    // left to the validator.
    if (!GlobalEventManager::TriggerEventConditional<UI::Events::ButtonClickValidateEvent>(ask)) Click();
    // Counts the tap even if the click was refused. It uses the local event alone, as the button
    // may be gone by now.
    IUIAnalytics::Current().RegisterUIEvent(event);
}

void Button::Click() {
    // A listener of OnTouched may destroy the button; the reference tells, and the global event is
    // then left out.
    const engine::Ref<Button> self(this);
    OnTouched(*this);
    if (self) GlobalEventManager::TriggerEvent(UI::Events::ButtonClickedEvent(*this));
}

void Button::Block() {
    if (BlockTime <= 0) return;
    if (BlockBehaviour == BlockInputBehaviour::Scene) SceneInput::Block(BlockTime);
    if (BlockBehaviour == BlockInputBehaviour::WidgetOnly)
        unlockInputTime_ = std::max(unlockInputTime_, engine::RealSeconds() + double(BlockTime));
}

void Button::SoundOnClick() { IShouter::Current().Shout(CommonShouterKeys::ButtonClick); }

// Its looks

void Button::UpdateSprite(const std::string& spriteName) {
    enabledSprite_ = enabledSpriteName_.empty() ? spriteName : enabledSpriteName_;
    // Each name of the template wins by itself, so it can replace the disabled sprite and leave
    // the normal one to the caller.
    disabledSprite_ = disabledSpriteName_.empty() ? spriteName + "-disabled" : disabledSpriteName_;
    UpdateState();
}

void Button::UpdateState() {
    SetSprite(disabled_ ? disabledSprite_ : enabledSprite_);
    if (usePreset_) UpdatePreset();
}

void Button::ShowPreset(bool isChosen) {
    // Being off goes before being chosen.
    const auto& preset = disabled_ ? disabledPreset_ : isChosen ? selectedPreset_ : normalPreset_;
    if (preset) Object().GetOrAdd<CustomShader>().SetPreset(preset);
}

RemoteSprite& Button::AddRemoteSprite(const std::string& resource, CacheType cacheType, SpinnerType spinner) {
    // Has to be set before UpdateState, as SetSprite then asks the remote sprite instead of the
    // local renderer. The resource "shop/buy" becomes "graphicsResources/mobile/shop/buy/normal".
    remoteSprite_ = &Object().GetOrAdd<RemoteSprite>();
    remoteSprite_->SetCaching(cacheType, {});
    remoteSprite_->SetSpinner(spinner);
    ContainsEvenIfNotVisible = true;  // also before its picture has come
    enabledSprite_ = resource + "/normal";
    disabledSprite_ = resource + "/disabled";
    UpdateState();
    return *remoteSprite_;
}

void Button::SetParticle() {
    if (!particleTemplate_) return;
    engine::SceneObject& particle = InstantiateObject(*particleTemplate_, &Object());
    particleToEmit_ = &particle;
    if (auto* renderer = particle.Get<engine::Renderer>()) {
        renderer->SetSortingLayer(Extensions::MiscExt::GetSortingLayer(Object()));
        // One above the button, so that the particles are drawn over it.
        renderer->SetSortingOrder(Extensions::MiscExt::GetSortingOrder(Object()) + 1);
    }
    particle.SetActive(false);
}

void Button::SetSprite(const std::string& spriteName) {
    if (remoteSprite_) return remoteSprite_->SetSprite("graphicsResources/mobile/" + spriteName);
    auto* shown = Get<engine::SpriteRenderer>();
    if (!shown) return;
    auto sprite = FindSprite(spriteName);
    // A missing disabled sprite falls back to the normal one.
    if (!sprite) sprite = FindSprite(enabledSprite_);
    if (sprite) shown->SetSprite(std::move(sprite));
}

void Button::SetLabel(const std::string& text) {
    if (label_) label_->SetText(text);
}

void Button::SetPrice(CurrencyType currency, std::optional<std::int64_t> amount) {
    using namespace Extensions::MiscExt;
    // No amount, or nowhere to show it, hides the panel. An amount of 0 is still a price.
    if (!amount || (!priceLabel_ && !priceSprite_)) return ShowPrice(false);
    // Points are written out behind the number, with a form of their own for exactly 1. Other
    // currencies show the number and an icon.
    const bool isPoints = currency == CurrencyType::Points;
    if (priceLabel_)
        priceLabel_->SetText(isPoints ? ToStringLocale(*amount) + " " + ToStringLocale(currency, *amount == 1)
                                      : ToStringLocale(*amount));
    if (priceSprite_) {
        if (const auto icon = FindSprite(currency == CurrencyType::Coins ? "coin" : "credits"))
            priceSprite_->SetSprite(icon);
        // Points would get the "credits" icon above, but it is hidden for them.
        priceSprite_->Object().SetActive(!isPoints);
    }
    ShowPrice(true);
}

void Button::SetPrice(const std::optional<std::pair<CurrencyType, std::int64_t>>& price) {
    price ? SetPrice(price->first, price->second) : ShowPrice(false);
}

void Button::ShowPrice(bool show) {
    hasPrice_ = show;
    if (pricePanel_) pricePanel_->SetActive(show);
    // Laid out after the panel is switched on, and not at all when it is hidden.
    if (auto* layout = pricePanel_ && show ? pricePanel_->Get<GridLayout>() : nullptr) layout->LayoutLater();
    // The template places the label for a button with a price; without one it moves to the default
    // position.
    if (label_) label_->Transform().SetLocalPosition(show ? initialLabelPosition_ : engine::Vec3());
}

// One that stays pressed

void AnimatedButton::Describe(engine::ClassBuilder<AnimatedButton>& type) {
    type.Base<Button>()
        .Field("onPressed", &AnimatedButton::onPressed_)
        .Field("onUnpressed", &AnimatedButton::onUnpressed_);
}

void AnimatedButton::PressButton(bool press) {
    // Runs the template's calls and leaves the flags of Button alone, so a button that looks
    // pressed can be tapped again.
    for (const engine::EventCall& call : press ? onPressed_ : onUnpressed_) call();
}

void AnimatedButton::NotifyTouched() {
    // Comes before the base call, which clears the pending flag and may end the button. Without a
    // listener for the click it doesn't stay pressed.
    if (TouchPending() && OnTouched) PressButton();
    Button::NotifyTouched();
}

}  // namespace KestrowLib
