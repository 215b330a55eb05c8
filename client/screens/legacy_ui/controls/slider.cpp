#include "client/screens/legacy_ui/controls/slider.h"

#include <algorithm>
#include <cmath>

#include "client/base/core/diagnostics/kw_log.h"
#include "client/base/core/neighbours/i_locales.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

using UITypes::InputData;

// The knob

void SliderButton::Describe(engine::ClassBuilder<SliderButton>& type) { type.Base<Button>(); }

void SliderButton::OnTouchBegan(const InputData& data) {
    Button::OnTouchBegan(data);
    isSliding_ = MoveEventInside = true;
}

void SliderButton::OnTouchMoved(const InputData& data) {
    if (isSliding_ && slider_) slider_->OnKnobMoved(data.TouchPos);  // the base would let go of the finger
}

/// The finger may have gone on since the last frame: the slider ends where it was lifted. That is no click.
void SliderButton::OnTouchEnded(const InputData& data) {
    if (isSliding_ && slider_) slider_->OnKnobMoved(data.TouchPos);
    UnTouch();
}

void SliderButton::UnTouch() {
    isSliding_ = false;
    if (slider_) slider_->OnKnobReleased();
    Button::UnTouch();
}

// The slider

void Slider::Describe(engine::ClassBuilder<Slider>& type) {
    type.Base<Widget>()
        .Field("defaultValue", &Slider::DefaultValue)
        .Field("min", &Slider::Min)
        .Field("max", &Slider::Max)
        .Field("step", &Slider::Step)
        .Field("continous", &Slider::Continous)
        .Field("unitIncrementButtons", &Slider::UnitIncrementButtons)
        .Field("knobOffset", &Slider::KnobOffset)
        .Field("decimals", &Slider::Decimals)
        .Field("buttonKnob", &Slider::knob_)
        .Field("buttonLeft", &Slider::left_)
        .Field("buttonRight", &Slider::right_)
        .Field("labelValue", &Slider::label_)
        .Field("labelValueRich", &Slider::richLabel_);
}

void Slider::OnAwake() {
    Widget::OnAwake();
    if (auto* shader = CustomShader::FindIn(Object()))
        alpha_ = shader->SetParam(std::make_shared<CustomShader::CustomParam>("_Alpha", 0.f));
    else
        KWLog::W(CommonLogCategories::UI)("Slider needs a custom shader to be working, use the ProgressSpin shader.");
    UseMaxBounds = false;
    PropagateTouchPassThrough = true;
    if (Step <= 0) Step = 0.1f;
    if (!knob_) knob_ = GetChildWidget<SliderButton>("ButtonKnob");
    if (knob_) {
        knob_->Init(*this);
        const engine::OwnSpace space(Transform());
        knobWidth_ = knob_->GetBounds().size.x;
    }
    Bind(left_, "ButtonLeft", Button::Callback::Of<&Slider::OnStepDown>(this));
    Bind(right_, "ButtonRight", Button::Callback::Of<&Slider::OnStepUp>(this));
    if (!label_) label_ = GetChildLabel("LabelValue");
    if (!richLabel_) richLabel_ = GetChildWidget<RichTextWidgets::Text>("LabelValueRich");
    value_ == -1 ? SetValue(DefaultValue) : Resfresh();
}

void Slider::Bind(engine::Ref<Button>& button, const char* name, Button::Callback onTouched) {
    if (!button) button = GetChildButton(name);
    if (button) button->OnTouched = std::move(onTouched);
}

void Slider::Resfresh() {
    const float value = value_;
    progress_ = value_ = -1;
    SetValue(value);
}

void Slider::SetValue(float value) {
    value = std::max(Min, std::min(value, Max));
    if (value != value_) SetProgress(Max <= 0 ? 1 : value / Max);
}

double Slider::ValueAt(float progress) const {
    const double unit = std::pow(10., std::clamp(Decimals, 0, 15));
    return std::nearbyint(double(Max) * progress * unit) / unit;
}

void Slider::SetProgress(float progress) {
    progress = std::clamp(progress, 0.f, 1.f);
    const double value = ValueAt(progress);
    if (progress == progress_ && float(value) == value_) return;
    const float old = std::exchange(progress_, progress);
    value_ = float(value);
    if (alpha_) alpha_->SetFloatVal(progress);
    if (label_) label_->SetText(ILocales::Current().CI().Format(value));
    if (richLabel_) richLabel_->SetText(engine::Culture::Invariant().Format(value));
    UpdateKnobPosition(progress);
    OnValueChanged(old, progress, value_);
}

Slider::Region Slider::GetMovementRegion() const {
    const engine::OwnSpace space(Transform());
    const engine::Bounds track = GetBounds();
    const float inset = knob_ ? knobWidth_ / 2 - KnobOffset : 0;
    return {track.Min().x + inset, track.Max().x - inset};
}

float Slider::SnapPosition(float x, const Region& region) const {
    if (Continous) return x;
    const double cell = double(Step) * region.Width();
    return cell > 0 ? float(region.first + cell * std::nearbyint((x - region.first) / cell)) : region.first;
}

void Slider::UpdateKnobPosition(float progress) {
    if (!knob_) return;
    const Region region = GetMovementRegion();
    const float x = SnapPosition(region.first + region.Width() * progress, region);
    const float y = knob_->Transform().To(Transform()).Translation().y;
    knob_->Transform().SetPositionIn(Transform(), {x, y});
}

void Slider::OnKnobMoved(engine::Vec2 point) {
    if (!knob_) return;
    isSliding_ = true;
    const Region region = GetMovementRegion();
    if (region.Width() <= 0) return;
    const float finger = Transform().InverseTransformPoint(point).x;
    const float x = SnapPosition(std::clamp(finger, region.first, region.second), region);
    knob_->Transform().SetPositionIn(Transform(), {x, 0});
    SetProgress((x - region.first) / region.Width());
}

bool Slider::ContainsPoint(engine::Vec2 point) const {
    const bool isFree = knob_ && !isSliding_ && !knob_->IsTouching();
    return isFree && Widget::ContainsPoint(point) && !knob_->ContainsPoint(point);
}

void Slider::OnTouchBegan(const InputData& data) {
    Widget::OnTouchBegan(data);
    const Region region = GetMovementRegion();
    const float x = Transform().InverseTransformPoint(data.TouchPos).x;
    if (x < region.first || x > region.second || region.Width() <= 0) return;
    SetProgress((SnapPosition(x, region) - region.first) / region.Width());
}

}  // namespace KestrowLib
