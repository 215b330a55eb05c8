#pragma once

#include "client/servers/settings/settings_group.h"

namespace KestrowLib::Settings {

class AudioUserSettings;
struct AudioUserSettingsChangedEvent : BaseSettingsChangedEvent<AudioUserSettings> {
    using BaseSettingsChangedEvent::BaseSettingsChangedEvent;
};

/// What the player wants to hear. It follows the player to other devices; whatever changes it, the audio manager
/// does as it says.
class AudioUserSettings : public SettingsGroup<AudioUserSettings, AudioUserSettingsChangedEvent> {
public:
    static void Describe(ClassBuilder<AudioUserSettings>& type);

    bool IsMusicEnabled() const { return isMusicEnabled_; }
    bool IsSfxEnabled() const { return isSfxEnabled_; }
    // These are stored at once.
    void SetMusicEnabled(bool enabled) { Change(isMusicEnabled_, enabled); }
    void SetSfxEnabled(bool enabled) { Change(isSfxEnabled_, enabled); }

private:
    void Change(bool& setting, bool value);

    bool isMusicEnabled_ = true;
    bool isSfxEnabled_ = true;
};

}  // namespace KestrowLib::Settings
