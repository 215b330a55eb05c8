#include "client/screens/legacy_ui/widgets/generic_button_state.h"

#include <algorithm>

#include "engine/render/sprite_renderer.h"

std::vector<engine::EnumValue> EnumNames(GenericButtonState::StateName*) {
    return {{"Normal", 0}, {"Pressed", 1}, {"Disabled", 2}};
}

void GenericButtonState::GenericColorState::Describe(engine::ClassBuilder<GenericColorState>& type) {
    type.Field("state", &GenericColorState::state)
        .Field("iconColor", &GenericColorState::iconColor)
        .Field("backgroundColor", &GenericColorState::backgroundColor)
        .Field("selectedBackgroundColor", &GenericColorState::selectedBackgroundColor);
}

void GenericButtonState::Describe(engine::ClassBuilder<GenericButtonState>& type) {
    type.Base<Component>()
        .Field("icon", &GenericButtonState::icon_)
        .Field("background", &GenericButtonState::background_)
        .Field("selectedBackground", &GenericButtonState::selectedBackground_)
        .Field("colorStates", &GenericButtonState::colorStates_);
}

void GenericButtonState::Created() {
    auto* button = Get<KestrowLib::Button>();
    if (!button) return;
    button->OnTouched += KestrowLib::Button::Callback::Of<&GenericButtonState::OnButtonTouched>(this);
    ApplyState(StateName::Normal);
}

void GenericButtonState::AddPresentAsNormal() {
    const auto colorOf = [](const auto& part) { return part ? part->Color() : engine::Color::White(); };
    colorStates_.insert(colorStates_.begin(),
                        {StateName::Normal, colorOf(icon_), colorOf(background_), colorOf(selectedBackground_)});
}

void GenericButtonState::ApplyState(StateName state) {
    const auto found = std::find_if(colorStates_.begin(), colorStates_.end(),
                                    [state](const GenericColorState& each) { return each.state == state; });
    if (found == colorStates_.end()) return;
    if (icon_) icon_->SetColor(found->iconColor);
    if (background_) background_->SetColor(found->backgroundColor);
    if (selectedBackground_) selectedBackground_->SetColor(found->selectedBackgroundColor);
    current_ = state;
}

void GenericButtonState::OnPressed() {
    if (current_ == StateName::Normal)
        ApplyState(StateName::Pressed);
    else if (current_ == StateName::Pressed)
        ApplyState(StateName::Normal);
}

void GenericButtonState::OnReleased() {
    if (current_ && current_ != StateName::Disabled) ApplyState(StateName::Normal);
}
