#include "client/features/progress/ranking/rank_widget.h"

#include <algorithm>

#include "client/base/core/extensions/misc_ext.h"

namespace KestrowLib {

void RankWidget::Describe(engine::ClassBuilder<RankWidget>& type) {
    type.Base<Widget>()
        .Field("cycleLeft", &RankWidget::CycleLeft)
        .Field("cycleRight", &RankWidget::CycleRight)
        .Field("minValue", &RankWidget::MinValue)
        .Field("maxValue", &RankWidget::MaxValue)
        .Field("step", &RankWidget::Step);
}

void RankWidget::OnAwake() {
    Widget::OnAwake();
    PropagateTouch = PropagateTouchPassThrough = true;  // to its buttons
    buttonLeft_ = OnChildTouched("ButtonLeft", [this] { OnLeftButtonClicked(); });
    buttonRight_ = OnChildTouched("ButtonRight", [this] { OnRightButtonClicked(); });
    UpdateNavigationButtons();
}

std::int64_t RankWidget::GetRealValue(float value) const {
    const bool isListed = value >= 0 && value < float(ValuesArray.size());
    return isListed ? ValuesArray[std::size_t(value)] : std::int64_t(value);
}

void RankWidget::OnLeftButtonClicked() {
    UpdateValue(value_ > MinValue ? std::max(value_ - Step, MinValue) : MaxValue);
}

void RankWidget::OnRightButtonClicked() {
    UpdateValue(value_ < MaxValue ? std::min(value_ + Step, MaxValue) : MinValue);
}

void RankWidget::UpdateValue(float newValue) {
    if (newValue == value_) return;
    const std::int64_t before = GetValue(), after = GetRealValue(newValue);
    if (OnPreValueChanged.IsAlive() && !OnPreValueChanged(before, after)) return;
    OnValueChanged(before, after);
    value_ = newValue;
    SetChildText("LabelValue", Extensions::MiscExt::ToStringLocale(after));
    UpdateNavigationButtons();
}

void RankWidget::UpdateNavigationButtons() {
    if (buttonLeft_) buttonLeft_->Enable(CycleLeft || MinValue < value_);
    if (buttonRight_) buttonRight_->Enable(CycleRight || value_ < MaxValue);
}

void RankWidget::DisableButtons() {
    if (buttonLeft_) buttonLeft_->Disable();
    if (buttonRight_) buttonRight_->Disable();
}

}  // namespace KestrowLib
