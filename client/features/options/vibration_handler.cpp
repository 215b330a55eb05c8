/*
 * Switches the vibration and shows its state in a label and two icons. The VibrationManager holds
 * the state; this class keeps no copy and asks again after each toggle. Label, icons and button
 * may each be missing.
 */
#include "client/features/options/vibration_handler.h"

#include "client/servers/settings/records/vibration.h"

namespace TandrelRudivirod::Presentation {

namespace VibrationManager = Kestrow::SDK::Vibration::VibrationManager;

void VibrationHandler::Describe(ClassBuilder<VibrationHandler>& type) {
    type.Base<Actor>()
        .Field("vibrationMode", &VibrationHandler::vibrationMode_)
        .Field("onIcon", &VibrationHandler::onIcon_)
        .Field("offIcon", &VibrationHandler::offIcon_)
        .Field("button", &VibrationHandler::button_)
        .Operation("toggle", &VibrationHandler::Toggle);
}

void VibrationHandler::OnStart() {
    Actor::OnStart();
    // The same Toggle is also described as an operation, so it can be reached without this button.
    if (button_) button_->OnTap(engine::Delegate<void()>::Of<&VibrationHandler::Toggle>(this));
    SetCorrectValues();
}

void VibrationHandler::Toggle() {
    VibrationManager::Toggle(!VibrationManager::IsEnabled());
    SetCorrectValues();
}

void VibrationHandler::SetCorrectValues() {
    // Shows what the manager reports, not what Toggle asked for. Of the two icons, one is active
    // at a time.
    const bool isOn = VibrationManager::IsEnabled();
    if (vibrationMode_) vibrationMode_->SetLabelText(isOn ? VIBRATION_ON : VIBRATION_OFF);
    if (onIcon_) onIcon_->Object().SetActive(isOn);
    if (offIcon_) offIcon_->Object().SetActive(!isOn);
}

}  // namespace TandrelRudivirod::Presentation
