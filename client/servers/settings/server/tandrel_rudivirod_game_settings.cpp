#include "client/servers/settings/server/tandrel_rudivirod_game_settings.h"

namespace TandrelRudivirod::Domain {

void PetArchetypeHash::Describe(ClassBuilder<PetArchetypeHash>& type) {
    type.Field("uid", &PetArchetypeHash::UId)
        .Field("name", &PetArchetypeHash::Name)
        .Field("icon_path", &PetArchetypeHash::IconPath)
        .Field("frame_color", &PetArchetypeHash::FrameColor);
}

void SoundHash::Describe(ClassBuilder<SoundHash>& type) {
    type.Field("uid", &SoundHash::UId).Field("enabled", &SoundHash::Enabled);
}

void SettingsButtonHash::Describe(ClassBuilder<SettingsButtonHash>& type) {
    type.Field("uid", &SettingsButtonHash::UId).Field("enabled", &SettingsButtonHash::Enabled);
}

void TandrelRudivirodGameSettings::Describe(ClassBuilder<TandrelRudivirodGameSettings>& type) {
    using Self = TandrelRudivirodGameSettings;
    type.With(NameAttribute("tandrelrudivirod_game"))
        .With(SettingAttribute())
        .Field("archetypes", &Self::Archetypes)
        .Field("newbie_games_played", &Self::NewbieGamesPlayed)
        .Field("sounds", &Self::Sounds)
        .Field("topsettings", &Self::TopSettings)
        .Field("mainsettings", &Self::MainSettings);
}

}  // namespace TandrelRudivirod::Domain
