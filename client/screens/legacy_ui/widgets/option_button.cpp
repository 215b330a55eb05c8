#include "client/screens/legacy_ui/widgets/option_button.h"

#include <algorithm>

#include "client/base/core/extensions/ranges.h"
#include "engine/render/text_renderer.h"

namespace KestrowLib {

void OptionButton::Describe(engine::ClassBuilder<OptionButton>& type) {
    type.Base<Widget>()
        .Field("cycle", &OptionButton::cycle_)
        .Field("enableOnAwake", &OptionButton::enableOnAwake_)
        .Field("defaultIndex", &OptionButton::defaultIndex_);
}

void OptionButton::OnAwake() {
    Widget::OnAwake();
    PropagateTouch = PropagateTouchPassThrough = true;
    const auto bind = [this](engine::Ref<Button>& button, const char* name, Button::Callback onTouched) {
        button = GetChildButton(name);
        if (button) button->OnTouched = std::move(onTouched);
    };
    bind(left_, "ButtonLeft", Button::Callback::Of<&OptionButton::OnLeftButtonClicked>(this));
    bind(right_, "ButtonRight", Button::Callback::Of<&OptionButton::OnRightButtonClicked>(this));
    bind(submit_, "ButtonSubmit", Button::Callback::Of<&OptionButton::OnSumitButtonClicked>(this));
    labelValue_ = GetChildLabel("LabelValue");
    Enable(enableOnAwake_);
    selectedIndex_ = defaultIndex_;
    if (selectedIndex_ < 0) UpdateOptionButton();
}

void OptionButton::Enable(bool enable) {
    isEnabled_ = enable;
    if (submit_) submit_->Enable(enable);
    ShowWays();
}

void OptionButton::OnLeftButtonClicked(Button&) {
    if (isEnabled_) Select(selectedIndex_ - 1);
}

void OptionButton::OnRightButtonClicked(Button&) {
    if (isEnabled_) Select(selectedIndex_ + 1);
}

void OptionButton::OnSumitButtonClicked(Button&) {
    if (isEnabled_ && submit_) OnSubmit(selectedIndex_, SlelectedItem());
}

// The choice

void OptionButton::Select(int index) {
    if (index == selectedIndex_) return;
    const int former = std::exchange(selectedIndex_, index);
    Sanitise();
    for (const OnItemValidateChanged& isValid : std::vector(OnValidateChanged)) {
        if (!isValid.IsAlive() || isValid(selectedIndex_, SlelectedItem())) continue;
        selectedIndex_ = former;
        return Sanitise();
    }
    UpdateOptionButton();
    OnChanged(selectedIndex_, SlelectedItem());
}

OptionButton::Item OptionButton::SlelectedItem() const {
    return Extensions::MiscExt::InRange(options_, selectedIndex_) ? options_[std::size_t(selectedIndex_)] : nullptr;
}

void OptionButton::Sanitise() {
    const int count = int(options_.size());
    if (count > 0) selectedIndex_ = (selectedIndex_ % count + count) % count;
}

void OptionButton::UpdateOptionButton() {
    Sanitise();
    const Item item = SlelectedItem();
    if (labelValue_ && item) labelValue_->SetText(item->GetLabel());
    ShowWays();
}

void OptionButton::ShowWays() {
    if (left_) left_->Enable(isEnabled_ && (cycle_ || selectedIndex_ > 0));
    if (right_) right_->Enable(isEnabled_ && (cycle_ || selectedIndex_ < int(options_.size()) - 1));
}

// The list

void OptionButton::Add(Item item, bool select) { Insert(int(options_.size()), std::move(item), select); }

void OptionButton::Insert(int index, Item item, bool select) {
    options_.insert(options_.begin() + std::clamp(index, 0, int(options_.size())), std::move(item));
    const bool isChoiceNew = select && index != selectedIndex_;
    isChoiceNew ? Select(index) : UpdateOptionButton();
}

void OptionButton::AddRange(const std::vector<Item>& items) {
    options_.insert(options_.end(), items.begin(), items.end());
    UpdateOptionButton();
}

int OptionButton::IndexOf(const Item& item) const {
    const auto found = std::find(options_.begin(), options_.end(), item);
    return found == options_.end() ? -1 : int(found - options_.begin());
}

bool OptionButton::Remove(const Item& item) { return RemoveAt(IndexOf(item)); }

bool OptionButton::RemoveAt(int index) {
    if (index < 0 || index >= int(options_.size())) return false;
    options_.erase(options_.begin() + index);
    UpdateOptionButton();
    return true;
}

void OptionButton::Clear() {
    options_.clear();
    selectedIndex_ = -1;
}

}  // namespace KestrowLib
