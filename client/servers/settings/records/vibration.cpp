/*
 * Keeps the vibration switch and acts on it. Toggle passes the player's choice to the settings
 * group, which stores it when it differs, and Vibrate asks the same group before it reaches the
 * device.
 */
#include "client/servers/settings/records/vibration.h"

#include "engine/ports/system_port.h"

namespace Kestrow::SDK::Settings::Vibration {

void VibrationSettings::Describe(ClassBuilder<VibrationSettings>& type) {
    type.With(NameAttribute("vibration"))
        .With(SettingAttribute())
        .Field("vibration", &VibrationSettings::vibrationMode_,
               Serialization::HashableField(true).Named("VibrationMode"));
}

void VibrationSettings::SetVibrationMode(bool isOn) {
    // An equal value ends here, so repeated calls cause no further storing.
    if (isOn == vibrationMode_) return;
    SetProperty(vibrationMode_, isOn);
    StoreAtOnce();
}

}  // namespace Kestrow::SDK::Settings::Vibration

namespace Kestrow::SDK::Vibration::VibrationManager {

using Settings::Vibration::VibrationSettings;

bool IsEnabled() { return VibrationSettings::Current().VibrationMode(); }

void Toggle(bool enable) {
    // Without an instance the request is dropped, not kept for later.
    if (auto* settings = VibrationSettings::Instance()) settings->SetVibrationMode(enable);
}

void Vibrate() {
    if (IsEnabled()) engine::SystemPort::Current().Vibrate();
}

}  // namespace Kestrow::SDK::Vibration::VibrationManager
