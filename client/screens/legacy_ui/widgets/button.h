#pragma once

#include <cstdint>
#include <optional>
#include <string>

#include "client/base/core/events/managed_event.h"
#include "client/base/core/neighbours/i_ui_analytics.h"
#include "client/screens/legacy_ui/input/widget.h"
#include "client/servers/net/users/currency_type.h"
#include "engine/scene/event_call.h"

namespace Kestrow::SDK::Tweening::Sequencer {
class TweenSequencer;
}

namespace KestrowLib {

class CustomShader;
class RemoteSprite;
class ShaderPreset;
class Spinner;
enum class CacheType : std::int32_t;
enum class SpinnerType : std::int32_t;

enum class BlockInputBehaviour { None, Scene, WidgetOnly };
std::vector<engine::EnumValue> EnumNames(BlockInputBehaviour*);

/// Something to tap. It shrinks under the finger, and once it has sprung back it clicks:
///   GetChildButton("ButtonBuy")->OnTouched = Button::Callback::Of<&Shop::OnBuy>(this);
/// A finger that slides off, or a button that is switched off meanwhile, is no click. Any feature may refuse a click by
/// listening to ButtonClickValidateEvent. Children that it knows: "Label", "PricePanel" with "SpritePrice" and
/// "LabelPrice". A template may give it sequences that play while it is pressed, let go and so on, particles for the
/// click, and presets of its CustomShader for each state.
class Button : public Widget {
public:
    using Callback = engine::Delegate<void(Button&)>;
    using Callbacks = Kestrow::SDK::React::CallbackChain<Button&>;

    /// Seconds of the press, and of the way back.
    static constexpr float SCALE_DOWN_TIME = 0.1f;

    static void Describe(engine::ClassBuilder<Button>& type);

    Callbacks OnBeginTouch, OnTouched;

    // On, off, or busy.

    void Enable();
    void Disable();
    virtual void Enable(bool enable) { enable ? Enable() : Disable(); }
    /// Off, with a wheel that turns, until it is over.
    void SetWaiting(bool waiting);
    bool Disabled() const { return disabled_; }
    /// It is pressed.
    bool Selected() const { return selected_; }
    /// Let go, and about to click.
    bool TouchPending() const { return touchPending_; }

    // What it shows.

    void SetLabel(const std::string& text);
    /// Without an amount it has no price.
    void SetPrice(CurrencyType currency, std::optional<std::int64_t> amount);
    void SetPrice(const std::optional<std::pair<CurrencyType, std::int64_t>>& price);
    /// What an item costs the player in this currency, or in the other one where that is better.
    template <class Item>
    requires requires(const Item& item) { item.GetBestCurrency(CurrencyType()); }
    void SetPrice(CurrencyType currency, const Item* item) {
        item ? SetPrice(item->GetBestCurrency(currency)) : ShowPrice(false);
    }
    void ShowPrice(bool show);
    bool HasPrice() const { return hasPrice_; }
    /// By the name for its normal looks; "…-disabled" is the other one, unless the template says otherwise.
    virtual void UpdateSprite(const std::string& spriteName);
    /// Stays as it is when there is no such sprite.
    virtual void SetSprite(const std::string& spriteName);
    /// Shows pictures of the content server from now on: "RESOURCE/normal" and "RESOURCE/disabled".
    virtual RemoteSprite& AddRemoteSprite(const std::string& resource, CacheType cacheType, SpinnerType spinner);

    // How it behaves. A template can set all of these.

    BlockInputBehaviour BlockBehaviour = BlockInputBehaviour::None;  ///< what takes no touches after a click
    float BlockTime = 1;                                             ///< for how many seconds
    bool TouchOnFinished = true;                                     ///< clicks after it has sprung back
    bool ScaleOnTouch = true;
    bool ScaleSpriteOnly = false;
    bool ScaleOnUnTouch = true;
    float ScaleUpSize = 0.9f;
    /// Says more about it where clicks are counted.
    std::string AnalyticsData;

    void UnTouch() override;
    bool ContainsPoint(engine::Vec2 point) const override { return !disabled_ && Widget::ContainsPoint(point); }

protected:
    void OnAwake() override;
    void OnStart() override;
    void OnActiveChanged(bool enabled) override;
    bool CanHandleInput(const UITypes::InputData& data) const override;
    void OnTouchBegan(const UITypes::InputData& data) override;
    void OnTouchMoved(const UITypes::InputData& data) override;
    void OnTouchEnded(const UITypes::InputData& data) override;

    virtual bool CanTouchEnded() const { return selected_ && !disabled_ && !touchPending_; }
    /// The click.
    virtual void NotifyTouched();
    virtual void SoundOnClick();
    /// Shows whether it is on.
    virtual void UpdateState();
    /// The same with its presets.
    virtual void UpdatePreset() { ShowPreset(selected_); }
    /// The one for chosen buttons, or the normal one, unless it is off. Without a preset it keeps its looks.
    void ShowPreset(bool isChosen);
    /// Makes what flies when it is clicked.
    virtual void SetParticle();
    /// What it is called where clicks are counted.
    virtual UIType GetWidgetType() const { return UIType::BUTTON; }

    const std::string& EnabledSprite() const { return enabledSprite_; }
    engine::TextRenderer* ButtonLabel() const { return label_.Get(); }
    engine::SceneObject* ParticleToEmit() const { return particleToEmit_.Get(); }

private:
    using Clip = engine::Ref<Kestrow::SDK::Tweening::Sequencer::TweenSequencer>;

    void PlayAnimation(const Clip& clip);
    void ScaleTo(float factor, NodeActionHandler onFinished);
    void ScaleDown();
    void Block();
    void Click();

    std::string enabledSpriteName_, disabledSpriteName_;  ///< of the template
    std::string enabledSprite_, disabledSprite_;
    engine::Ref<engine::TextRenderer> label_, priceLabel_;
    engine::Ref<engine::SpriteRenderer> priceSprite_;
    engine::Ref<engine::SceneObject> pricePanel_;
    engine::Ref<Spinner> spinner_;
    Clip pressedAnimation_, releasedAnimation_, stationaryAnimation_, awakeAnimation_;
    std::shared_ptr<const engine::SceneObject> particleTemplate_;
    engine::Ref<engine::SceneObject> particleToEmit_;
    bool usePreset_ = false;
    std::shared_ptr<const ShaderPreset> normalPreset_, disabledPreset_, selectedPreset_;
    engine::Ref<RemoteSprite> remoteSprite_;
    bool legacyBlockInput_ = false;  ///< in older templates: blocks the scene
    engine::Vec3 initialLabelPosition_;
    double unlockInputTime_ = 0;
    bool selected_ = false;
    bool disabled_ = false;
    bool touchPending_ = false;
    bool hasPrice_ = false;
};

/// Stays pressed after a click, until it is let go by the program. What that looks like is told by its template.
class AnimatedButton : public Button {
public:
    static void Describe(engine::ClassBuilder<AnimatedButton>& type);

    void PressButton(bool press = true);
    void UnpressButton() { PressButton(false); }

protected:
    void NotifyTouched() override;

private:
    std::vector<engine::EventCall> onPressed_, onUnpressed_;
};

namespace UI::Events {

/// A button was clicked.
struct ButtonClickedEvent : KestrowLib::Events::IManagedEvent {
    explicit ButtonClickedEvent(Button& button) : Widget(&button) {}
    Button* Widget;
};

/// May the button click? The listener answers once, with Validate.
struct ButtonClickValidateEvent : KestrowLib::Events::IValidationEvent {
    explicit ButtonClickValidateEvent(Button& button) : Widget(&button) {}
    void Validate(bool isValid) const { EventValidator(isValid); }
    Button* Widget;
};

}  // namespace UI::Events
}  // namespace KestrowLib
