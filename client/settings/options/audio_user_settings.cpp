#include "client/settings/options/audio_user_settings.h"

#include "client/settings/i_settings_definition.h"
#include "client/settings/prefs.h"
#include "engine/app/application.h"
#include "engine/audio/audio.h"

namespace KestrowLib::Settings {

void AudioUserSettings::Describe(ClassBuilder<AudioUserSettings>& type) {
    type.With(NameAttribute("audio"))
        .With(SettingAttribute(true))
        .Field("music", &AudioUserSettings::isMusicEnabled_, HashableField(true).Named("IsMusicEnabled"))
        .Field("fx", &AudioUserSettings::isSfxEnabled_, HashableField(true).Named("IsSfxEnabled"));
}

void AudioUserSettings::Deserialize(const engine::Table& hash) {
    SettingsGroup::Deserialize(hash);
    Apply();
}

void AudioUserSettings::Change(bool& setting, bool value) {
    SetProperty(setting, value);
    Apply();
    // It stays marked as changed, so that the next synchronisation sends it.
    Definition()->SaveDeviceSettings(false, Info().Bucket);
    Prefs::Save();
}

void AudioUserSettings::Apply() const {
    auto& audio = engine::Application::Current().Get<engine::Audio>();
    audio.SetMusicOn(isMusicEnabled_);
    audio.SetEffectsOn(isSfxEnabled_);
}

}  // namespace KestrowLib::Settings
