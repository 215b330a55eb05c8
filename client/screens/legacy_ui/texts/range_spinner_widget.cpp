/*
 * Steps through a list of numbers with two buttons, leaving out those that NewValueValidator
 * refuses. A touch runs TryStep, which asks GetNextPosibleStep for an index and hands it to
 * TryUpdateValue; that one moves index_, then refreshes buttons and label and tells the listeners.
 */
#include "client/screens/legacy_ui/texts/range_spinner_widget.h"

#include "client/base/core/extensions/misc_ext.h"

namespace KestrowLib {

void RangeSpinnerWidget::Describe(engine::ClassBuilder<RangeSpinnerWidget>& type) {
    type.Base<Widget>()
        .Field("CycleLeft", &RangeSpinnerWidget::cycleLeft_)
        .Field("CycleRight", &RangeSpinnerWidget::cycleRight_)
        .Field("Values", &RangeSpinnerWidget::values_);
}

void RangeSpinnerWidget::OnAwake() {
    Widget::OnAwake();
    Init();
}

void RangeSpinnerWidget::Init() {
    // Callers may need the children before OnAwake; the flag keeps a second call from looking them
    // up and hooking the buttons again.
    if (std::exchange(isInited_, true)) return;
    left_ = GetChildButton("ButtonLeft");
    right_ = GetChildButton("ButtonRight");
    label_ = GetChildLabel("LabelValue");
    if (left_) left_->OnTouched = Button::Callback(*this, [this](Button&) { TryStep(false); });
    if (right_) right_->OnTouched = Button::Callback(*this, [this](Button&) { TryStep(true); });
    PropagateTouch = PropagateTouchPassThrough = true;
}

void RangeSpinnerWidget::SetValues(std::vector<std::int32_t> values) {
    values_ = std::move(values);
    // Keeps the index inside the new list: 5 becomes 2 with three values, and 0 with none. Label
    // and buttons follow at the next TryUpdateValue.
    index_ = std::clamp(index_, 0, std::max(Count() - 1, 0));
}

int RangeSpinnerWidget::FindFirstPossibleFromBottom() const {
    for (int i = 0; i < Count(); ++i)
        if (IsPossible(i)) return i;
    return -1;
}

int RangeSpinnerWidget::FindFirstPossibleFromTop() const {
    for (int i = Count() - 1; i > 0; --i)
        if (IsPossible(i)) return i;
    return -1;
}

int RangeSpinnerWidget::GetNextPosibleStep(bool right) const {
    const int next = index_ + (right ? 1 : -1);
    if (next >= Count()) {
        const int first = cycleRight_ ? FindFirstPossibleFromBottom() : index_;
        return first < 0 ? Count() - 1 : first;
    }
    if (next < 0) {
        const int last = cycleLeft_ ? FindFirstPossibleFromTop() : index_;
        return last < 0 ? 0 : last;
    }
    if (IsPossible(next)) return next;
    // The neighbour is refused. With 10, 20, 50, 100 and nothing above 20 allowed, a step right
    // from 20 finds top 1 and bottom 0: it stays at 1, or goes round to 0 with cycleRight_.
    const int top = FindFirstPossibleFromTop(), bottom = FindFirstPossibleFromBottom();
    if (right) return cycleRight_ && top <= index_ ? bottom : top;
    return cycleLeft_ && bottom >= index_ ? top : bottom;
}

bool RangeSpinnerWidget::TryUpdateValue(int newIndex) {
    if (newIndex < 0 || newIndex >= Count() || !IsPossible(newIndex)) return false;
    // The index moves first, because the buttons, the label and the listeners all depend on it.
    // The present index passes too, which repaints the label and tells the listeners again.
    index_ = newIndex;
    TryEnableButtons();
    if (label_) label_->SetText(Extensions::MiscExt::ToStringLocale(CurrentValue()));
    OnValueChanged(std::int64_t(CurrentValue()));
    return true;
}

void RangeSpinnerWidget::TryUpdateMaxPossibleValue() {
    for (int i = index_; i < Count(); ++i) {
        const int next = GetNextPosibleStep(true);
        // A step that doesn't lead upwards ends the climb, so cycling can't send it round. With
        // 10, 20, 50, 100 and at most 60 allowed, it goes from 10 to 20 to 50 and reports both.
        if (next <= index_ || !TryUpdateValue(next)) return;
    }
}

void RangeSpinnerWidget::TryEnable(Button* button, bool right) {
    const int next = GetNextPosibleStep(right);
    // A button is enabled if its step would lead to another value.
    if (button) button->Enable(next != index_ && next != -1);
}

void RangeSpinnerWidget::TryEnableButtons() {
    TryEnable(left_.Get(), false);
    TryEnable(right_.Get(), true);
}

void RangeSpinnerWidget::DisableButtons() {
    if (left_) left_->Disable();
    if (right_) right_->Disable();
}

}  // namespace KestrowLib
