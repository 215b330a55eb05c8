/*
 * Registers the two sound switches with the settings system and gives both setters one path to
 * change and store them.
 */
#include "client/servers/settings/records/audio_user_settings.h"

namespace KestrowLib::Settings {

void AudioUserSettings::Describe(ClassBuilder<AudioUserSettings>& type) {
    type.With(NameAttribute("audio"))
        .With(SettingAttribute(true))
        .Field("music", &AudioUserSettings::isMusicEnabled_, HashableField(true).Named("IsMusicEnabled"))
        .Field("fx", &AudioUserSettings::isSfxEnabled_, HashableField(true).Named("IsSfxEnabled"));
}

void AudioUserSettings::Change(bool& setting, bool value) {
    // Without a change, nothing is set and nothing is stored.
    if (setting == value) return;
    SetProperty(setting, value);
    StoreAtOnce();
}

}  // namespace KestrowLib::Settings
