#include "client/screens/legacy_ui/controls/pressed_button.h"

namespace KestrowLib {

void PressedButton::Describe(engine::ClassBuilder<PressedButton>& type) { type.Base<Button>(); }

void PressedButton::OnAwake() {
    Button::OnAwake();
    ScaleOnTouch = false;
    UpdateHandlers::RegisterUpdateCallback(*this, true);
}

void PressedButton::OnActiveChanged(bool enabled) {
    Button::OnActiveChanged(enabled);
    if (!enabled && Selected()) UnTouch();
}

void PressedButton::OnLateUpdate() {
    Button::OnLateUpdate();
    if (Selected() && !CheckInputs()) UnTouch();
}

}  // namespace KestrowLib
