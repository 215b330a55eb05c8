#pragma once

#include "client/servers/settings/settings_group.h"

namespace Kestrow::SDK::Settings::Vibration {

class VibrationSettings;
struct VibrationSettingsChangedEvent : KestrowLib::BaseSettingsChangedEvent<VibrationSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// Whether the player likes the device to shake. Stays on this device.
class VibrationSettings : public KestrowLib::SettingsGroup<VibrationSettings, VibrationSettingsChangedEvent> {
public:
    static void Describe(ClassBuilder<VibrationSettings>& type);

    bool VibrationMode() const { return vibrationMode_; }
    /// Stored at once.
    void SetVibrationMode(bool isOn);

private:
    bool vibrationMode_ = true;
};

}  // namespace Kestrow::SDK::Settings::Vibration

/// Lets the device shake for a moment, if the player likes that.
namespace Kestrow::SDK::Vibration::VibrationManager {

bool IsEnabled();
void Toggle(bool enable);
void Vibrate();

}  // namespace Kestrow::SDK::Vibration::VibrationManager
