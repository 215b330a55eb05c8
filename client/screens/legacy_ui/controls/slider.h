#pragma once

#include "client/screens/fx/effects/custom_shader.h"
#include "client/screens/legacy_ui/texts/rich_text_widget.h"
#include "client/screens/legacy_ui/widgets/button.h"

namespace KestrowLib {

class Slider;

/// The knob of a slider, which follows the finger also beside it.
class SliderButton : public Button {
public:
    static void Describe(engine::ClassBuilder<SliderButton>& type);
    void Init(Slider& slider) { slider_ = &slider; }
    /// Also when something else takes the finger away: the track can be touched again then.
    void UnTouch() override;

protected:
    void OnTouchBegan(const UITypes::InputData& data) override;
    void OnTouchMoved(const UITypes::InputData& data) override;
    void OnTouchEnded(const UITypes::InputData& data) override;

private:
    engine::Ref<Slider> slider_;
    bool isSliding_ = false;
};

/// Lets the player choose a value: drags the knob, taps the track, or uses the buttons at its ends. A CustomShader
/// below it shows how far it is ("_Alpha", from 0 to 1). Children that it knows: "ButtonKnob", "ButtonLeft",
/// "ButtonRight", "LabelValue" and "LabelValueRich". A template may name others.
///   slider->OnValueChanged = Slider::Callback::Of<&Volume::OnValue>(this);
///   slider->SetValue(7);
class Slider : public Widget {
public:
    /// The old and the new progress, from 0 to 1, and the new value.
    using Callback = engine::Delegate<void(float, float, float)>;

    static void Describe(engine::ClassBuilder<Slider>& type);

    Kestrow::SDK::React::CallbackChain<float, float, float> OnValueChanged;

    virtual void SetValue(float value);
    virtual void SetProgress(float progress);
    /// Shows the value again, as after a change of the fields below.
    void Resfresh();
    /// Both are -1 until there is one.
    float Progress() const { return progress_; }
    float SliderValue() const { return value_; }
    bool IsSliding() const { return isSliding_; }

    // A template can set all of these.

    float DefaultValue = 0;
    float Min = 0, Max = 1;            ///< a progress of 1 is Max, and 0 is 0
    float Step = 0.1f;                 ///< a part of the way
    bool Continous = true;             ///< the knob stands anywhere, not only at multiples of Step
    bool UnitIncrementButtons = true;  ///< the buttons change the value by 1, not the progress by Step
    float KnobOffset = 0;              ///< how far the knob reaches beyond the track
    int Decimals = 0;                  ///< of the value

    // For the knob.

    void OnKnobMoved(engine::Vec2 point);
    void OnKnobReleased() { isSliding_ = false; }

    /// The track: the knob takes its touches itself.
    bool ContainsPoint(engine::Vec2 point) const override;

protected:
    struct Region {
        float first, second;
        float Width() const { return std::abs(second - first); }
    };

    void OnAwake() override;
    void OnTouchBegan(const UITypes::InputData& data) override;

    virtual double ValueAt(float progress) const;
    /// Where the knob's middle can be, in the slider's own space.
    Region GetMovementRegion() const;
    float SnapPosition(float x, const Region& region) const;
    void UpdateKnobPosition(float progress);

private:
    void Bind(engine::Ref<Button>& button, const char* name, Button::Callback onTouched);
    void OnStepDown(Button&) { SetProgress(progress_ - ButtonStep()); }
    void OnStepUp(Button&) { SetProgress(progress_ + ButtonStep()); }
    float ButtonStep() const { return UnitIncrementButtons && Max > 0 ? 1 / Max : Step; }

    engine::Ref<SliderButton> knob_;
    engine::Ref<Button> left_, right_;
    engine::Ref<engine::TextRenderer> label_;
    engine::Ref<RichTextWidgets::Text> richLabel_;  ///< in every language with a point before the decimals
    CustomShader::Param alpha_;
    float knobWidth_ = 0;
    float progress_ = -1, value_ = -1;
    bool isSliding_ = false;
};

}  // namespace KestrowLib
