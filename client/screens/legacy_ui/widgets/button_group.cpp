#include "client/screens/legacy_ui/widgets/button_group.h"

#include <algorithm>

#include "engine/tasks/scheduler.h"

namespace KestrowLib {

void SelectableButton::Describe(engine::ClassBuilder<SelectableButton>& type) {
    type.Base<Node>()
        .Field("selectedSprite", &SelectableButton::selectedSprite_)
        .Field("nonSelectedSprite", &SelectableButton::nonSelectedSprite_)
        .Field("disabled", &SelectableButton::Disabled);
}

void SelectableButton::OnAwake() {
    Node::OnAwake();
    button_ = Get<Button>();
    if (button_) button_->OnTouched += Button::Callback::Of<&SelectableButton::OnButtonTouched>(this);
}

void SelectableButton::OnButtonTouched(Button&) {
    if (!Disabled) OnTouched(*this);
}

void SelectableButton::SetSelected(bool selected) {
    if (IsActiveInHierarchy()) StartRoutine(ShowSprite(selected ? selectedSprite_ : nonSelectedSprite_));
}

engine::Routine SelectableButton::ShowSprite(std::string name) {
    co_await engine::NextFrame();
    if (button_) button_->SetSprite(name);
}

void ButtonGroup::Describe(engine::ClassBuilder<ButtonGroup>& type) {
    type.Base<Node>()
        .Field("initiallySelected", &ButtonGroup::initiallySelected_)
        .Field("buttons", &ButtonGroup::buttons_);
}

void ButtonGroup::OnAwake() {
    Node::OnAwake();
    for (const auto& button : buttons_)
        if (button)
            button->OnTouched += engine::Delegate<void(SelectableButton&)>::Of<&ButtonGroup::OnMemberTouched>(this);
}

void ButtonGroup::OnStart() {
    Node::OnStart();
    SelectInitialButton();
}

void ButtonGroup::SelectInitialButton() {
    SetAllButtonsNormal();
    SelectButton(initiallySelected_);
}

void ButtonGroup::SetAllButtonsNormal() {
    for (const auto& button : buttons_)
        if (button) button->SetSelected(false);
}

void ButtonGroup::SelectButton(int buttonIndex) {
    if (SelectableButton* button = GetButtonAt(buttonIndex)) SelectButton(*button);
}

void ButtonGroup::SelectButton(SelectableButton& button) {
    selectedButton_ = &button;
    button.SetSelected(true);
    OnSelectionChanged(GetButtonIndex(&button));
}

void ButtonGroup::OnMemberTouched(SelectableButton& button) {
    if (selectedButton_) selectedButton_->SetSelected(false);
    SelectButton(button);
}

int ButtonGroup::GetButtonIndex(const SelectableButton* button) const {
    const auto found = std::find(buttons_.begin(), buttons_.end(), button);
    return button && found != buttons_.end() ? int(found - buttons_.begin()) : -1;
}

SelectableButton* ButtonGroup::GetButtonAt(int index) const {
    return index >= 0 && index < GetNumberOfButtons() ? buttons_[std::size_t(index)].Get() : nullptr;
}

}  // namespace KestrowLib
